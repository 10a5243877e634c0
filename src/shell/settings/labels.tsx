import { View } from 'react-native';
import { Surface, type SurfaceLevel, Text } from '@/ui/primitives';
import { useTheme } from '@/ui/theme';

/** Marks a page that shows made-up data. */
export function FixtureBanner({ label }: { label: string }) {
  const { colors, spacing } = useTheme();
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

/** A chip that says what kind of thing it stands on. */
export function TypeBadge({ label, tint = 'surface' }: { label: string; tint?: SurfaceLevel }) {
  const { spacing } = useTheme();
  return (
    <Surface
      level={tint}
      radius="chip"
      style={{
        alignSelf: 'flex-start',
        height: 20,
        justifyContent: 'center',
        paddingHorizontal: spacing[2],
      }}
    >
      <Text role="micro" tone="secondary">
        {label}
      </Text>
    </Surface>
  );
}
