import { setVisibilityAsync } from 'expo-navigation-bar';
import { setStatusBarHidden } from 'expo-status-bar';
import { runningSystem } from './runningSystem';

/** Hides or shows the status bar and the navigation bar, without an animation. */
export function hideSystemBars(isHidden: boolean): void {
  setStatusBarHidden(isHidden, 'none');
  if (runningSystem.os === 'android') setVisibilityAsync(isHidden ? 'hidden' : 'visible').catch(() => {});
}
