import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useTheme } from '@/ui/theme';

/** The fields of a page or a sheet, which keep the distance above and below. */
export function Form({ children }: { children: ReactNode }) {
  const { spacing } = useTheme();
  return <View style={{ paddingHorizontal: spacing.pageMargin, gap: spacing[3] }}>{children}</View>;
}
