import type { PlatformAdapters } from './types';

let adapters: PlatformAdapters | undefined;

/** The device's services; the same record for the life of the process. */
export function platform(): PlatformAdapters {
  adapters ??= (require('./android') as typeof import('./android')).androidPlatformAdapters;
  return adapters;
}
