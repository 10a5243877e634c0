import Constants from 'expo-constants';
import type { AppManifest } from './manifest';

export const readManifest = (): AppManifest => Constants.expoConfig ?? {};

export const osVersion = (): string | null => null;

/** The local backend serves the page and the API from one origin. */
export const localApiOrigin = (): string | undefined => window.location.origin;
