import type { ReactNode } from 'react';
import { ScrollView } from 'react-native';
import { lightTheme, type Theme } from '@/ui/theme';

interface FullPageNoticeProps {
  /** The light theme by default, for a page that is shown before the app has chosen a theme. */
  theme?: Pick<Theme, 'colors' | 'spacing'>;
  isAlert?: boolean;
  children: ReactNode;
}

/**
 * The layout of a page that replaces the whole app. It needs no provider, because a provider may be what has failed.
 */
export const FullPageNotice = ({
  theme: { colors, spacing } = lightTheme,
  isAlert,
  children,
}: FullPageNoticeProps) => (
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
