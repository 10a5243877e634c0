import { View } from 'react-native';
import { Note } from '@/ui/form';
import { Icon, Pressable44, Text } from '@/ui/primitives';
import { SparklesIcon } from '@/ui/primitives/icons';
import { minHitTarget, spacing } from '@/ui/theme';

interface ReplyDraftRowProps {
  isDrafting: boolean;
  onDraft: () => void;
}

export function ReplyDraftRow({ isDrafting, onDraft }: ReplyDraftRowProps) {
  return (
    <View style={{ flexDirection: 'row', alignItems: 'center', gap: spacing[3] }}>
      <View style={{ flex: 1 }}>
        <Note>AI 草稿只回填输入框，不会自动发送</Note>
      </View>
      <Pressable44
        accessibilityLabel="AI 起草回复"
        disabled={isDrafting}
        onPress={onDraft}
        style={{ flexDirection: 'row', alignItems: 'center', gap: spacing[1], minHeight: minHitTarget }}
      >
        <Icon icon={SparklesIcon} size={16} tone={isDrafting ? 'tertiary' : 'ai'} />
        <Text role="caption" tone={isDrafting ? 'secondary' : 'link'}>
          {isDrafting ? '起草中…' : 'AI 起草'}
        </Text>
      </Pressable44>
    </View>
  );
}
