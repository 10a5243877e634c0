import { setVisibilityAsync } from 'expo-navigation-bar';
import { setStatusBarHidden } from 'expo-status-bar';
import { runningSystem } from './runningSystem';

/** Hides the bars that the phone draws over the app, or shows them again; at once, without a movement. */
export function hideSystemBars(isHidden: boolean): void {
  setStatusBarHidden(isHidden, 'none');
  if (runningSystem.os === 'android') setVisibilityAsync(isHidden ? 'hidden' : 'visible').catch(() => {});
}
