import type { PlatformAdapters } from './types';

let adapters: PlatformAdapters | undefined;

/** Always returns the same object. */
export function platform(): PlatformAdapters {
  adapters ??= (require('./android') as typeof import('./android')).androidPlatformAdapters;
  return adapters;
}
