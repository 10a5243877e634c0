import type { ReactNode } from 'react';
import { ScrollView } from 'react-native';
import { lightTheme, type Theme } from '@/ui/theme';

interface InsteadOfAppProps {
  /** Light before the app has one. */
  theme?: Pick<Theme, 'colors' | 'spacing'>;
  isAlert?: boolean;
  children: ReactNode;
}

/**
 * The frame of a page that stands in the place of the whole app. It needs no provider, so nothing that failed
 * can fail it.
 */
export const FullPageNotice = ({
  theme: { colors, spacing } = lightTheme,
  isAlert,
  children,
}: InsteadOfAppProps) => (
  <ScrollView
    accessibilityRole={isAlert ? 'alert' : undefined}
    style={{ flex: 1, backgroundColor: colors['bg.canvas'] }}
    contentContainerStyle={{
      flexGrow: 1,
      alignItems: 'center',
      justifyContent: 'center',
      gap: spacing[3],
      padding: spacing.pageMargin,
    }}
  >
    {children}
  </ScrollView>
);
