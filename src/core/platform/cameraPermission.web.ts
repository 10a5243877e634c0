import type { PermissionResponse } from './types';

// In the browser, a text field and an image of a QR code replace the camera. For tests and development, its permission
// is read from the local storage: store "denied" or "blocked" under this key.
const PERMISSION_KEY = 'quillspire.camera';

export async function requestCameraPermission(): Promise<PermissionResponse> {
  const permission = localStorage.getItem(PERMISSION_KEY) ?? 'granted';
  return { granted: permission === 'granted', status: 'denied', canAskAgain: permission !== 'blocked' };
}

export const getCameraPermission = async (): Promise<PermissionResponse> => ({
  ...(await requestCameraPermission()),
  canAskAgain: true,
});
