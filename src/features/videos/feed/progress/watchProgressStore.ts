import type { VideoProgressRecord } from '@/core/contract/records/videos';
import { isRecord } from '@/core/isRecord';
import { createDeviceRecord } from '@/core/storage/deviceRecord';
import { DEVICE_KEYS } from '@/core/storage/keys';
import { mergeProgress, type ProgressMap, resumePosition, withoutOldest } from './watchProgress';

/**
 * The phone's clock may have been ahead when the record was stored. Without a correction, newer records would be
 * ignored until that time.
 */
const withoutFutureDate = (progress: VideoProgressRecord): VideoProgressRecord =>
  Date.parse(progress.updatedAt) > Date.now()
    ? { ...progress, updatedAt: new Date().toISOString() }
    : progress;

const isProgress = (value: unknown): value is VideoProgressRecord =>
  isRecord(value) &&
  [value.videoId, value.positionSec, value.durationSec].every((field) => typeof field === 'number') &&
  typeof value.updatedAt === 'string';

export function createWatchProgressStore() {
  const record = createDeviceRecord<ProgressMap>({
    key: DEVICE_KEYS.watchProgress,
    empty: {},
    read: (stored) =>
      Object.fromEntries(
        Object.values(isRecord(stored) ? stored : {})
          .filter(isProgress)
          .map((progress) => [progress.videoId, withoutFutureDate(progress)]),
      ),
  });
  const get = (videoId: number): VideoProgressRecord | undefined => record.getState().value[videoId];
  /** The exact position of the video that played last, even if it was not stored. */
  let latest: VideoProgressRecord | null = null;
  return {
    load: record.load,
    get,
    setLatest(next: VideoProgressRecord): void {
      latest = next;
    },
    /** The exact position if the video was the last to play, otherwise the stored one. */
    resumeAtSec(videoId: number): number {
      const stored = get(videoId);
      if (latest?.videoId === videoId && mergeProgress(stored, latest) === latest) return latest.positionSec;
      return resumePosition(stored);
    },
    /** Stores the record, unless a newer one of the same video is stored. */
    save: (progress: VideoProgressRecord): Promise<void> =>
      record.change((map) => ({
        ...(map[progress.videoId] ? map : withoutOldest(map)),
        [progress.videoId]: mergeProgress(map[progress.videoId], progress),
      })),
  };
}

/** How far each video was watched on this device. All screens share it. */
export const watchProgressStore = createWatchProgressStore();
