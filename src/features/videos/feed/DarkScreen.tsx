import { Stack } from 'expo-router';
import type { ReactNode } from 'react';
import { useRouteFocused } from '@/core/navigation';
import { SystemBars } from '@/shell/SystemBars';
import { darkTheme, ThemeScope } from '@/ui/theme';

interface DarkScreenProps {
  animation?: 'fade';
  children: ReactNode;
}

/** A screen for a single video. It is dark in both colour schemes, and so is its status bar. */
export function DarkScreen({ animation, children }: DarkScreenProps) {
  const contentStyle = { backgroundColor: darkTheme.colors['bg.canvas'] };
  return (
    <ThemeScope forceDark>
      <Stack.Screen options={{ headerShown: false, animation, contentStyle }} />
      {useRouteFocused() ? <SystemBars style="light" /> : null}
      {children}
    </ThemeScope>
  );
}
