import { AppState } from 'react-native';
import { runningSystem } from '@/core/platform/runningSystem';

/**
 * Runs `act` once a window over the page has closed and the page has its focus back. On Android, this takes a moment,
 * and no keyboard opens before.
 */
export function whenPageHasFocus(act: () => void): void {
  if (runningSystem.os !== 'android') {
    act();
    return;
  }
  const subscription = AppState.addEventListener('focus', () => {
    subscription.remove();
    act();
  });
}
