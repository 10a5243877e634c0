import { Linking } from 'react-native';
import type { PermissionResponse, PermissionState, PlatformAdapters } from '../types';

/** "blocked" is a refusal that the system will not ask about again. */
export function androidPermissionState(response: PermissionResponse | null | undefined): PermissionState {
  if (!response) return 'undetermined';
  if (response.granted) return 'granted';
  if (!response.canAskAgain) return 'blocked';
  return response.status === 'undetermined' ? 'undetermined' : 'denied';
}

export const androidPermissionsAdapter: PlatformAdapters['permissions'] = {
  toState: androidPermissionState,
  async openSettings() {
    try {
      await Linking.openSettings();
    } catch {}
  },
};
