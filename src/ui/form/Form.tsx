import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useTheme } from '@/ui/theme';

export function Form({ children }: { children: ReactNode }) {
  const { spacing } = useTheme();
  return <View style={{ padding: spacing.pageMargin, gap: spacing[3] }}>{children}</View>;
}
