import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Surface, Text } from '@/ui/primitives';
import { useTheme } from '@/ui/theme';

/** The line below each row. The group clips the one below its last row. */
export const ROW_DIVIDER = 1;

/** A titled card of rows. */
export function SettingsGroup({ title, children }: { title?: string; children: ReactNode }) {
  const { spacing } = useTheme();
  return (
    <View style={{ gap: spacing[1] }}>
      {title ? (
        <Text
          role="caption"
          tone="secondary"
          accessibilityRole="header"
          style={{ paddingHorizontal: spacing.pageMargin }}
        >
          {title}
        </Text>
      ) : null}
      <Surface
        testID={title ? `settings-group-${title}` : undefined}
        level="surface"
        hairline="all"
        radius="card"
        style={{ marginHorizontal: spacing.pageMargin, overflow: 'hidden' }}
      >
        <View style={{ marginBottom: -ROW_DIVIDER }}>{children}</View>
      </Surface>
    </View>
  );
}
