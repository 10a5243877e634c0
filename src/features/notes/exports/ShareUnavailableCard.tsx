import { View } from 'react-native';
import { useSingleAction } from '@/ui/form/useSingleAction';
import { Icon, Surface, Text } from '@/ui/primitives';
import { WarningIcon } from '@/ui/primitives/icons';
import { ActionButton } from '@/ui/state';
import { spacing } from '@/ui/theme';

export function ShareUnavailableCard({ onRetry }: { onRetry: () => Promise<void> }) {
  const { pending, run } = useSingleAction();
  return (
    <Surface
      testID="notes-export-share-unavailable"
      level="surface3.attention"
      radius="card"
      style={{ gap: spacing[3], padding: spacing.cardPadding }}
    >
      <View
        collapsable={false}
        accessibilityRole="alert"
        accessibilityLiveRegion="polite"
        style={{ gap: spacing[2] }}
      >
        <View style={{ flexDirection: 'row', alignItems: 'center', gap: spacing[2] }}>
          <Icon icon={WarningIcon} size={22} tone="warn" />
          <Text inLiveRegion role="headline" style={{ flex: 1 }}>
            这台设备暂不支持分享文件
          </Text>
        </View>
        <Text inLiveRegion role="caption" tone="secondary">
          导出文件已生成，但系统没有可用的文件分享方式。请稍后重试，或在支持分享的设备上兑换。
        </Text>
      </View>
      <ActionButton
        label="重试"
        busy={pending && '重试中…'}
        accessibilityLabel="重试分享导出"
        onPress={() => run(onRetry)}
      />
    </Surface>
  );
}
