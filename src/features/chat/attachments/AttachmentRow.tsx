import { StyleSheet, View } from 'react-native';
import type { ChatAttachment } from '@/core/contract/records/assistant';
import { useSingleAction } from '@/ui/form/useSingleAction';
import { ListRow } from '@/ui/ListRow';
import { Pressable44, Text, type TextTone } from '@/ui/primitives';
import { minHitTarget, spacing } from '@/ui/theme';
import { canBeDeleted, describeAttachment, openQuote } from './attachmentCopy';

interface AttachmentRowProps {
  attachment: ChatAttachment;
  onDecide: (attachment: ChatAttachment, choice: 'run' | 'decline') => Promise<void>;
  onDelete: (attachment: ChatAttachment) => Promise<void>;
}

export function AttachmentRow({ attachment, onDecide, onDelete }: AttachmentRowProps) {
  const { filename, ocrQuote } = attachment;
  // One action at a time: an attachment that is being processed must not be deleted.
  const { pending, run } = useSingleAction();
  const button = (label: string, tone: TextTone, name: string, act: () => Promise<void>) => (
    <Pressable44
      accessibilityLabel={`${name} ${filename}`}
      aria-disabled={pending}
      onPress={() => run(act)}
      style={styles.button}
    >
      <Text tone={pending ? 'disabled' : tone}>{label}</Text>
    </Pressable44>
  );
  return (
    <ListRow style={styles.row}>
      <View style={styles.head}>
        <View style={styles.about}>
          <Text role="headline" numberOfLines={1} ellipsizeMode="middle">
            {filename}
          </Text>
          <Text role="caption" tone="secondary">
            {describeAttachment(attachment)}
          </Text>
          {ocrQuote ? (
            <Text role="caption" tone="secondary">{`OCR 预计 ${ocrQuote.estimatedCredits} 积分`}</Text>
          ) : null}
        </View>
        {canBeDeleted(attachment) ? button('删除', 'danger', '删除附件', () => onDelete(attachment)) : null}
      </View>
      {openQuote(attachment) ? (
        <View style={styles.choice}>
          {button('处理', 'link', '确认处理', () => onDecide(attachment, 'run'))}
          {button('跳过', 'secondary', '跳过处理', () => onDecide(attachment, 'decline'))}
        </View>
      ) : null}
    </ListRow>
  );
}

/** Cancels the padding of the touch areas, so that their labels align with the page margin. */
const OUTSET = -spacing[2];

const styles = StyleSheet.create({
  row: { gap: 0 },
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing[2], marginRight: OUTSET },
  about: { flex: 1, gap: spacing[1] },
  choice: {
    flexDirection: 'row',
    columnGap: spacing[2],
    marginLeft: OUTSET,
    marginBottom: -spacing[3],
  },
  button: {
    alignItems: 'center',
    justifyContent: 'center',
    minWidth: minHitTarget,
    minHeight: minHitTarget,
    paddingHorizontal: spacing[2],
  },
});
