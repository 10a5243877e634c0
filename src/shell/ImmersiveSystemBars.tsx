import { StatusBar } from 'expo-status-bar';
import { useEffect } from 'react';
import { AppState } from 'react-native';
import { hideSystemBars } from '@/core/platform/systemBars';

/** The system may show its bars again while the app is returning to the foreground. */
const HIDE_AFTER_MS = [0, 120, 360];

/** Hides the phone's status and navigation bars while it is mounted. Mount only one at a time. */
export function ImmersiveSystemBars({ animated = true }: { animated?: boolean }) {
  useEffect(() => {
    let timers: ReturnType<typeof setTimeout>[] = [];
    const stop = () => timers.forEach(clearTimeout);
    const hide = () => {
      stop();
      timers = HIDE_AFTER_MS.map((delay) => setTimeout(hideSystemBars, delay, true));
    };
    hide();
    const subscription = AppState.addEventListener('change', (state) => state === 'active' && hide());
    return () => {
      subscription.remove();
      stop();
      hideSystemBars(false);
    };
  }, []);
  return <StatusBar hidden animated={animated} />;
}
