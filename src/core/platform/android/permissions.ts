import { Linking } from 'react-native';
import { clearInstantDenials } from '../askPermission';
import type { PermissionResponse, PermissionState, PlatformAdapters } from '../types';

/** "blocked": the user has denied the permission, and the system will not ask again. */
export function androidPermissionState(response: PermissionResponse | null | undefined): PermissionState {
  if (!response) return 'undetermined';
  if (response.granted) return 'granted';
  if (!response.canAskAgain) return 'blocked';
  return response.status === 'undetermined' ? 'undetermined' : 'denied';
}

export { androidPermissionState as permissionStateFrom };

export const canPromptForPermission = (state: PermissionState): boolean =>
  state === 'undetermined' || state === 'denied';

export const androidPermissionsAdapter: PlatformAdapters['permissions'] = {
  toState: androidPermissionState,
  needsSettingsRecovery: (state) => state === 'blocked',
  async openSettings() {
    clearInstantDenials();
    try {
      await Linking.openSettings();
    } catch {}
  },
};
