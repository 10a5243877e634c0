import { View } from 'react-native';
import { Text } from '@/ui/primitives';
import { spacing, useTheme } from '@/ui/theme';

/** Marks a page that shows sample data. */
export function FixtureBanner({ label }: { label: string }) {
  const { colors } = useTheme();
  return (
    <View
      accessible
      accessibilityRole="summary"
      accessibilityLabel={label}
      style={{
        minHeight: 24,
        justifyContent: 'center',
        paddingHorizontal: spacing.pageMargin,
        backgroundColor: colors['bg.surface3.attention'],
      }}
    >
      <Text role="micro" tone="warn">
        {label}
      </Text>
    </View>
  );
}
