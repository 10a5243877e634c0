import { DarkTheme, DefaultTheme, Navigator, Stack, StackRouter, ThemeProvider } from 'expo-router';
import { runningSystem } from '@/core/platform/runningSystem';
import { useUpgradeRequired } from '@/core/session/gatewayStore';
import { isAnyOpen, useOpenPages } from '@/shell/returnTo';
import { screenLayout } from '@/shell/ScreenBoundary';
import { SHEETS } from '@/shell/SheetPage';
import { SystemBars } from '@/shell/SystemBars';
import { useAndroidWindowBackground } from '@/shell/useAndroidWindowBackground';
import { useResolvedScheme, useTheme } from '@/ui/theme';
import { ForceUpgradeScreen } from './ForceUpgradeScreen';

/** Signing in is a page among others: it has its own way back. */
const AUTH_LOGIN_NATIVE_PRESENTATION = { presentation: 'card', headerShown: false } as const;

/** An iPhone would put the login page under a sheet that is open in "(main)". */
const loginOptions = () =>
  runningSystem.os === 'ios' && isAnyOpen(SHEETS)
    ? ({ presentation: 'fullScreenModal', headerShown: false } as const)
    : AUTH_LOGIN_NATIVE_PRESENTATION;

/**
 * Toasts and notifications still ask to go somewhere when there is nowhere left to go. This takes every wish and
 * stays; only the back button is left to the system, which closes the app.
 */
const closedRouter: typeof StackRouter = (options) => ({
  ...StackRouter(options),
  getStateForAction: (state, action) => (action.type === 'GO_BACK' ? null : state),
});

export function RootStack() {
  const scheme = useResolvedScheme();
  const { colors } = useTheme();
  useAndroidWindowBackground();
  useOpenPages();
  const systemBars = <SystemBars style={scheme === 'dark' ? 'light' : 'dark'} />;
  if (useUpgradeRequired()) {
    return (
      <Navigator router={closedRouter}>
        {systemBars}
        <ForceUpgradeScreen />
      </Navigator>
    );
  }

  const base = scheme === 'dark' ? DarkTheme : DefaultTheme;
  // The navigator draws this colour behind every screen, and it shows while they move.
  const theme = { ...base, colors: { ...base.colors, background: colors['bg.canvas'] } };
  return (
    <ThemeProvider value={theme}>
      {systemBars}
      <Stack screenLayout={screenLayout} screenOptions={{ headerShown: false }}>
        <Stack.Screen name="index" />
        <Stack.Screen name="(main)" />
        <Stack.Screen name="(auth)/login" options={loginOptions} />
        <Stack.Screen name="(auth)/register" options={{ presentation: 'fullScreenModal' }} />
        <Stack.Screen name="(auth)/forgot-password" options={{ presentation: 'fullScreenModal' }} />
        <Stack.Screen name="(auth)/verify" options={{ presentation: 'modal' }} />
        <Stack.Screen name="(auth)/reset-password" options={{ presentation: 'modal' }} />
        <Stack.Screen name="upgrade" />
      </Stack>
    </ThemeProvider>
  );
}
