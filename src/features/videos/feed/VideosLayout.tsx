import { Stack, useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { SystemBars } from '@/shell/SystemBars';
import { shellStore } from '@/shell/shellStore';
import { darkTheme, ThemeScope } from '@/ui/theme';

/** The videos tab is dark in either scheme, and so is everything around it while it is in front. */
export function VideosLayout() {
  const [focused, setFocused] = useState(false);
  useFocusEffect(
    useCallback(() => {
      const show = (inFront: boolean) => {
        setFocused(inFront);
        shellStore.getState().setImmersive(inFront);
      };
      show(true);
      return () => show(false);
    }, []),
  );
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
