import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useTheme } from '@/ui/theme';

/** Arranges the fields of a page or sheet. The space above and below them belongs to that page or sheet. */
export function Form({ children }: { children: ReactNode }) {
  const { spacing } = useTheme();
  return <View style={{ paddingHorizontal: spacing.pageMargin, gap: spacing[3] }}>{children}</View>;
}
