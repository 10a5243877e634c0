import { AppState } from 'react-native';
import { runningSystem } from '@/core/platform/runningSystem';

/**
 * For what follows on a window that has closed over the page. Android gives the page its focus back a moment later, and
 * opens no keyboard before.
 */
export function whenPageIsBack(act: () => void): void {
  if (runningSystem.os !== 'android') {
    act();
    return;
  }
  const subscription = AppState.addEventListener('focus', () => {
    subscription.remove();
    act();
  });
}
