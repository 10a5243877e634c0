import { StatusBar } from 'expo-status-bar';
import { useEffect } from 'react';
import { AppState } from 'react-native';
import { hideSystemBars } from '@/core/platform/systemBars';

/** A phone may put its bars back while the app is still arriving. */
const HIDE_AFTER_MS = [0, 120, 360];

/** Keeps the phone's own bars out of sight while it is mounted. One at a time. */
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
