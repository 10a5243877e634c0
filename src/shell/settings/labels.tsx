import { View } from 'react-native';
import { Surface, type SurfaceLevel, Text } from '@/ui/primitives';
import { spacing, useTheme } from '@/ui/theme';

/** Marks a page that shows made-up data. */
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

/** Says in a word what kind of thing it stands on. */
export const TypeBadge = ({ label, tint }: { label: string; tint?: SurfaceLevel }) => (
  <Surface
    level={tint ?? 'surface'}
    radius="chip"
    style={{
      alignSelf: 'flex-start',
      minHeight: 20,
      justifyContent: 'center',
      paddingHorizontal: spacing[2],
    }}
  >
    <Text role="micro" tone={tint ? 'primary' : 'secondary'}>
      {label}
    </Text>
  </Surface>
);
