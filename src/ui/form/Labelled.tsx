import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Text } from '@/ui/primitives';
import { useTheme } from '@/ui/theme';

/**
 * Keeps a field's label in sight where something stands in the field from the start. The field has its own
 * for screen readers.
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
