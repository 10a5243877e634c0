import { registerAndroidBackHandler } from '../backHandler';
import { showSystemToast } from '../systemToast';
import type { PlatformAdapters } from '../types';

export const ANDROID_STATUS_BAR_TRANSLUCENT = true;

/** Returns false if no toast was shown. */
export function showAndroidToast(text: string, duration: 'short' | 'long' = 'short'): boolean {
  if (typeof text !== 'string' || text.trim() === '') return false;
  try {
    showSystemToast(text, duration);
    return true;
  } catch {
    return false;
  }
}

/** This colour is visible behind the screens during transitions. Without the system module it does not change. */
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
