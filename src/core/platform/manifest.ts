import Constants from 'expo-constants';
import { runningSystem } from './runningSystem';

export interface AppManifest {
  version?: string;
  runtimeVersion?: unknown;
  extra?: Record<string, unknown>;
}

export const readManifest = (): AppManifest => Constants.expoConfig ?? {};

export const osVersion = (): string | null => String(runningSystem.version ?? '') || null;

/** Where a local build finds its API when its configuration names none. */
export const localApiOrigin = (): string | undefined => undefined;
