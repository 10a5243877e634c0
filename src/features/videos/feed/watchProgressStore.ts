import AsyncStorage from '@react-native-async-storage/async-storage';
import { create } from 'zustand';
import { isRecord } from '@/core/isRecord';
import { mergeProgress, type ProgressMap, type VideoProgressRecord } from './watchProgress';

export const PROGRESS_KEY = 'quillspire.videos.progress.v1';

const isProgress = (value: unknown): value is VideoProgressRecord =>
  isRecord(value) &&
  [value.videoId, value.positionSec, value.durationSec].every((field) => typeof field === 'number') &&
  typeof value.updatedAt === 'string';

/** What cannot be read counts as never written. */
export async function loadProgressMap(): Promise<ProgressMap> {
  try {
    const stored: unknown = JSON.parse((await AsyncStorage.getItem(PROGRESS_KEY)) ?? '{}');
    if (!isRecord(stored)) return {};
    return Object.fromEntries(
      Object.entries(stored).filter((entry): entry is [string, VideoProgressRecord] => isProgress(entry[1])),
    );
  } catch {
    return {};
  }
}

export async function saveProgressMap(map: ProgressMap): Promise<void> {
  await AsyncStorage.setItem(PROGRESS_KEY, JSON.stringify(map)).catch(() => {});
}

interface WatchProgressState {
  map: ProgressMap;
  /** Adds what the device remembers. Reads it once. */
  load(): Promise<void>;
  /** Takes over a record, unless a later one of the same video is there. */
  keep(record: VideoProgressRecord): void;
}

export function createWatchProgressStore() {
  return create<WatchProgressState>()((set, get) => {
    let loading: Promise<void> | undefined;
    let lastWrite = Promise.resolve();

    const merge = (records: VideoProgressRecord[]) =>
      set(({ map }) => {
        const merged = { ...map };
        for (const record of records) merged[record.videoId] = mergeProgress(merged[record.videoId], record);
        return { map: merged };
      });

    return {
      map: {},
      load() {
        loading ??= loadProgressMap().then((stored) => merge(Object.values(stored)));
        return loading;
      },
      keep(record) {
        merge([record]);
        // Nothing is written before it is known what stands there.
        lastWrite = lastWrite.then(get().load).then(() => saveProgressMap(get().map));
      },
    };
  });
}

/** How far each video was watched on this device. All screens share it. */
export const watchProgressStore = createWatchProgressStore();
