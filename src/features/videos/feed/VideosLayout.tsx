import { Stack, useIsFocused } from 'expo-router';
import { useLayoutEffect } from 'react';
import { SystemBars } from '@/shell/SystemBars';
import { shellStore } from '@/shell/shellStore';
import { darkTheme, ThemeScope } from '@/ui/theme';

/** The videos tab is dark in either scheme, and so is everything around it while it is in front. */
export function VideosLayout() {
  const focused = useIsFocused();
  // Before anything is seen, so that the tab bar has its dark look from the first moment.
  useLayoutEffect(() => {
    if (!focused) return;
    const { setImmersive } = shellStore.getState();
    setImmersive(true);
    return () => setImmersive(false);
  }, [focused]);
  return (
    <ThemeScope forceDark>
      {focused ? <SystemBars style="light" /> : null}
      <Stack
        screenOptions={{
          headerShown: false,
          contentStyle: { backgroundColor: darkTheme.colors['bg.canvas'] },
        }}
      />
    </ThemeScope>
  );
}
