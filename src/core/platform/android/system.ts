import { registerAndroidBackHandler } from '../backHandler';
import { showSystemToast } from '../systemToast';
import type { PlatformAdapters } from '../types';

/** The app draws under the status bar. */
export const ANDROID_STATUS_BAR_TRANSLUCENT = true;

/** False when nothing was shown. */
export function showAndroidToast(text: string, duration: 'short' | 'long' = 'short'): boolean {
  if (typeof text !== 'string' || text.trim() === '') return false;
  try {
    showSystemToast(text, duration);
    return true;
  } catch {
    return false;
  }
}

/** What shows behind the screens while they move. A phone without the system module keeps its colour. */
export async function setAndroidWindowBackground(colour: string): Promise<void> {
  try {
    const { setBackgroundColorAsync } = require('expo-system-ui') as typeof import('expo-system-ui');
    await setBackgroundColorAsync(colour);
  } catch {}
}

/** Android gives touch feedback by itself. */
export const androidHaptics = { selection() {}, impact() {} };

export const androidSystemAdapter: PlatformAdapters['system'] = {
  registerBackHandler: registerAndroidBackHandler,
  statusBarTranslucent: ANDROID_STATUS_BAR_TRANSLUCENT,
  showTransientMessage: showAndroidToast,
  haptics: androidHaptics,
};
