import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Text } from '@/ui/primitives';
import { useTheme } from '@/ui/theme';
import { Failure } from './texts';

interface LabelledProps {
  label: string;
  /** Why the text of the field was not accepted. */
  problem?: string | null;
  children: ReactNode;
}

/**
 * Shows a label above a field. A placeholder disappears when the field is filled, and the label does not. Screen
 * readers use the field's own label.
 */
export function Labelled({ label, problem = null, children }: LabelledProps) {
  const { spacing } = useTheme();
  return (
    <View style={{ gap: spacing[1] }}>
      <Text role="caption" tone="secondary" aria-hidden>
        {label}
      </Text>
      {children}
      <Failure>{problem}</Failure>
    </View>
  );
}
