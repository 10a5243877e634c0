import { Slot, useIsFocused } from 'expo-router';
import { useEffect } from 'react';
import { View } from 'react-native';
import { PageGuard } from '@/shell/PageGuard';
import { ScreenBoundary } from '@/shell/ScreenBoundary';
import { SystemBars } from '@/shell/SystemBars';
import { shellStore } from '@/shell/shellStore';
import { usePageTitle } from '@/shell/usePageTitle';
import { darkTheme, ThemeScope } from '@/ui/theme';

/** The videos tab is dark in both colour schemes. While it is active, so are the tab bar and the status bar. */
export function VideosLayout() {
  const focused = useIsFocused();
  usePageTitle('视频');
  useEffect(() => {
    if (!focused) return;
    const { setImmersive } = shellStore.getState();
    setImmersive(true);
    return () => setImmersive(false);
  }, [focused]);
  return (
    <ThemeScope forceDark>
      {focused ? <SystemBars style="light" /> : null}
      <View role="main" style={{ flex: 1, backgroundColor: darkTheme.colors['bg.canvas'] }}>
        <ScreenBoundary>
          <Slot />
        </ScreenBoundary>
        <PageGuard />
      </View>
    </ThemeScope>
  );
}
