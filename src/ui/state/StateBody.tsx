import type { ReactNode } from 'react';
import { View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { useTheme } from '@/ui/theme';

interface StateBodyProps {
  fullscreen: boolean;
  children: ReactNode;
}

/** What stands in the place of some content. When it fills the screen, it brings the canvas and keeps clear of the system bars. */
export function StateBody({ fullscreen, children }: StateBodyProps) {
  const { colors, spacing } = useTheme();
  const body = (
    <View
      style={{
        flex: 1,
        alignItems: 'center',
        justifyContent: 'center',
        gap: spacing[2],
        padding: spacing.pageMargin,
      }}
    >
      {children}
    </View>
  );
  if (!fullscreen) return body;
  return (
    <SafeAreaView edges={['top', 'bottom']} style={{ flex: 1, backgroundColor: colors['bg.canvas'] }}>
      {body}
    </SafeAreaView>
  );
}
