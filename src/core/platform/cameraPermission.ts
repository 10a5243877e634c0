import { askPermission, readPermission } from './askPermission';
import type { PermissionResponse } from './types';

const camera = () => (require('expo-camera') as typeof import('expo-camera')).Camera;

/** Does not ask the user. */
export const getCameraPermission = (): Promise<PermissionResponse> =>
  readPermission('camera', () => camera().getCameraPermissionsAsync());
export const requestCameraPermission = (): Promise<PermissionResponse> =>
  askPermission('camera', () => camera().requestCameraPermissionsAsync());
