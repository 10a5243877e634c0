import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Text } from '@/ui/primitives';
import { useTheme } from '@/ui/theme';

/**
 * Shows a label above a field that is never empty, and so never shows its placeholder. Screen readers use the field's
 * own label.
 */
export function Labelled({ label, children }: { label: string; children: ReactNode }) {
  const { spacing } = useTheme();
  return (
    <View style={{ gap: spacing[1] }}>
      <Text role="caption" tone="secondary" aria-hidden>
        {label}
      </Text>
      {children}
    </View>
  );
}
