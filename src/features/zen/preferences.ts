/*
 * Holds the rules for combining stored preferences with changes that are kept apart from them.
 * Unknown data passes through normalizePreferences or readChanges first; mergeChanges folds two
 * sets of changes into one, and mergePreferences applies a set to the preferences. None of them
 * alters its arguments.
 */
import type { ZenPreferences } from '@/core/contract/records/zen';
import { isRecord } from '@/core/isRecord';

/** Changes are stored as their results, so that applying one twice does no harm. */
export interface ZenPreferencesChanges {
  volume?: number;
  lastTrackId?: string;
  /** By track ID: true when skipped, false when restored. */
  skips?: Record<string, boolean>;
}

export const DEFAULT_ZEN_PREFERENCES: ZenPreferences = {
  enabled: true,
  volume: 1,
  skippedTrackIds: [],
  lastTrackId: null,
};

/**
 * Clamps to the range from 0 to 1 and keeps two decimals, so 0.456 becomes 0.46. Anything that is
 * not a finite number means full volume.
 */
export function normalizeVolume(value: unknown): number {
  if (typeof value !== 'number' || !Number.isFinite(value)) return 1;
  return Math.round(Math.min(1, Math.max(0, value)) * 100) / 100;
}

export function normalizePreferences(value: unknown): ZenPreferences {
  const { enabled, volume, skippedTrackIds, lastTrackId } = (isRecord(value) ? value : {}) as Partial<
    Record<keyof ZenPreferences, unknown>
  >;
  const skipped = Array.isArray(skippedTrackIds) ? skippedTrackIds : [];
  return {
    enabled: typeof enabled === 'boolean' ? enabled : true,
    volume: normalizeVolume(volume),
    skippedTrackIds: [...new Set(skipped.filter((id) => typeof id === 'string' && id !== ''))].sort(),
    lastTrackId: typeof lastTrackId === 'string' ? lastTrackId : null,
  };
}

/** Validates changes that were stored on the device. Returns null when they are no record. */
export function readChanges(stored: unknown): ZenPreferencesChanges | null {
  if (!isRecord(stored)) return null;
  const { volume, lastTrackId, skips } = stored;
  // A field of the wrong type is left out rather than replaced by a default, so it cannot
  // overwrite a preference when the changes are applied.
  return {
    ...(typeof volume === 'number' ? { volume } : {}),
    ...(typeof lastTrackId === 'string' ? { lastTrackId } : {}),
    ...(isRecord(skips)
      ? {
          skips: Object.fromEntries(Object.entries(skips).map(([id, isSkipped]) => [id, isSkipped === true])),
        }
      : {}),
  };
}

export function mergePreferences(
  prefs: ZenPreferences,
  { skips = {}, ...fields }: ZenPreferencesChanges = {},
): ZenPreferences {
  // Every track named in skips leaves the old list first, and only those marked true come back.
  // With a and b skipped, the changes a: false and c: true give b and c.
  const untouched = prefs.skippedTrackIds.filter((id) => !Object.hasOwn(skips, id));
  const skipped = Object.keys(skips).filter((id) => skips[id]);
  return normalizePreferences({ ...prefs, ...fields, skippedTrackIds: [...untouched, ...skipped] });
}

/**
 * The later value wins for each field. Skips are merged track by track, because the plain spread
 * would drop all earlier skips as soon as the later changes have some.
 */
export const mergeChanges = (
  earlier: ZenPreferencesChanges,
  later: ZenPreferencesChanges,
): ZenPreferencesChanges => ({
  ...earlier,
  ...later,
  skips: { ...earlier.skips, ...later.skips },
});
