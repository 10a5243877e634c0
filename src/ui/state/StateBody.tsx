import type { ReactNode } from 'react';
import { View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { useTheme } from '@/ui/theme';

interface StateBodyProps {
  fullscreen: boolean;
  children: ReactNode;
}

/** What a screen shows in place of its content: centred on the canvas, clear of the system bars when it fills the screen. */
export function StateBody({ fullscreen, children }: StateBodyProps) {
  const { colors, spacing } = useTheme();
  const backgroundColor = colors['bg.canvas'];
  const body = (
    <View
      style={{
        flex: 1,
        alignItems: 'center',
        justifyContent: 'center',
        gap: spacing[2],
        padding: spacing.pageMargin,
        backgroundColor,
      }}
    >
      {children}
    </View>
  );
  if (!fullscreen) return body;
  return (
    <SafeAreaView edges={['top', 'bottom']} style={{ flex: 1, backgroundColor }}>
      {body}
    </SafeAreaView>
  );
}
