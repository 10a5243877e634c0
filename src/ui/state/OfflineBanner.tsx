import { View } from 'react-native';
import { Icon, Text } from '@/ui/primitives';
import { WifiOffIcon } from '@/ui/primitives/icons';
import { useTheme } from '@/ui/theme';

/** Shown above content that comes from the cache. */
export function OfflineBanner({ label = '显示的是缓存目录' }: { label?: string }) {
  const { colors, spacing } = useTheme();
  return (
    <View
      accessible
      accessibilityRole="summary"
      accessibilityLabel={label}
      style={{
        height: 28,
        flexDirection: 'row',
        alignItems: 'center',
        justifyContent: 'center',
        gap: spacing[2],
        paddingHorizontal: 16,
        backgroundColor: colors['offline.bar.bg'],
      }}
    >
      <Icon icon={WifiOffIcon} size={16} color={colors['offline.bar.text']} />
      <Text role="micro" tone="onOfflineBar" numberOfLines={1} style={{ flexShrink: 1 }}>
        {label}
      </Text>
    </View>
  );
}
