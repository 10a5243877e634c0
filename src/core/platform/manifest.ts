import Constants from 'expo-constants';
import { runningSystem } from './runningSystem';

export interface AppManifest {
  version?: string;
  runtimeVersion?: unknown;
  extra?: Record<string, unknown>;
}

export const readManifest = (): AppManifest => Constants.expoConfig ?? {};

export const osVersion = (): string | null => String(runningSystem.version ?? '') || null;

/** The API of a local build that has no API origin in its configuration. */
export const localApiOrigin = (): string | undefined => undefined;
