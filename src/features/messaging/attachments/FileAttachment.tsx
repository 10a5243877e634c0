import { ActivityIndicator, Pressable, StyleSheet, View } from 'react-native';
import { asPress } from '@/core/lastPress';
import { Icon, Surface, Text } from '@/ui/primitives';
import { FileIcon } from '@/ui/primitives/icons';
import { longPress } from '@/ui/primitives/longPress';
import { spacing, useTheme } from '@/ui/theme';
import { acquireAttachment } from './attachmentFiles';
import type { AttachmentProps } from './attachmentProps';
import { SelectedMark } from './SelectedMark';
import { fileSize } from './texts';
import { useShare } from './useShare';

export function FileAttachment({ ref, attachment, mine, selected, onLongPress }: AttachmentProps) {
  const { colors } = useTheme();
  const { isSharing, share } = useShare();
  const { filename, contentType, sizeBytes, downloadable } = attachment;
  const size = fileSize(sizeBytes);

  const open = () =>
    share({
      title: `打开 ${filename}`,
      failure: '文件暂时无法打开或分享',
      fetch: (signal) => acquireAttachment(attachment, signal),
    });

  return (
    <Pressable
      ref={ref}
      accessibilityRole="button"
      accessibilityLabel={`${selected ? '已选中，' : ''}${mine ? '我发送的' : '收到的'}文件 ${filename}，${size}`}
      accessibilityState={{ selected }}
      aria-busy={isSharing}
      delayLongPress={400}
      onPress={downloadable ? asPress(open) : undefined}
      {...longPress(onLongPress, '消息操作')}
    >
      <Surface level={mine ? 'surface3.cool' : 'surface'} radius="card" hairline="all" style={styles.bubble}>
        {isSharing ? (
          <ActivityIndicator color={colors['text.secondary']} />
        ) : (
          <Icon icon={FileIcon} tone="secondary" />
        )}
        <View style={styles.texts}>
          <Text role="callout" numberOfLines={2}>
            {filename}
          </Text>
          <Text role="micro" tone="secondary">
            {`${contentType} · ${size}`}
          </Text>
        </View>
        {selected && <SelectedMark />}
      </Surface>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  bubble: {
    width: 260,
    minHeight: 60,
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing[3],
    padding: spacing[3],
  },
  texts: { flex: 1 },
});
