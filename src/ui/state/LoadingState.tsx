import { ActivityIndicator, View } from 'react-native';
import { Skeleton } from '@/ui/primitives';
import { useTheme } from '@/ui/theme';

export function LoadingState({ label = '加载中', rows = 3 }: { label?: string; rows?: number }) {
  const { colors, spacing } = useTheme();
  return (
    <View
      accessible
      accessibilityRole="progressbar"
      accessibilityLabel={label}
      style={{ flex: 1, alignItems: 'center', justifyContent: 'center', gap: spacing[3] }}
    >
      <ActivityIndicator aria-hidden color={colors['text.secondary']} />
      {Array.from({ length: rows }, (_, row) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the rows are alike and never move
        <Skeleton key={row} width="80%" height={16} />
      ))}
    </View>
  );
}
