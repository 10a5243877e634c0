import { unwrap } from '@/core/operations';
import { services } from '@/core/services';
import { type ProgressMap, progressBatchIds, type VideoProgressRecord } from './watchProgress';

/** Keeps the account's copy of the watch progress. */
export interface VideoProgressSyncPort {
  enabled: boolean;
  /** Answers with what the server has now. */
  push(record: VideoProgressRecord): Promise<VideoProgressRecord | null>;
  pull(videoIds: readonly number[]): Promise<ProgressMap>;
}

export const disabledVideoProgressSyncPort: VideoProgressSyncPort = {
  enabled: false,
  push: async () => null,
  pull: async () => ({}),
};

const syncPort: VideoProgressSyncPort = {
  enabled: true,
  async push({ videoId, ...body }) {
    const params = { path: { videoId } };
    return unwrap(await services().invoke<VideoProgressRecord>('upsertVideoProgress', { params, body }));
  },
  async pull(videoIds) {
    const ids = progressBatchIds(videoIds);
    if (ids.length === 0) return {};
    const params = { query: { videoIds: ids.join(',') } };
    const { items } = unwrap(
      await services().invoke<{ items: VideoProgressRecord[] }>('getVideoProgressBatch', { params }),
    );
    return Object.fromEntries(items.map((record) => [record.videoId, record]));
  },
};

export const createVideoProgressSyncPort = (enabled: boolean): VideoProgressSyncPort =>
  enabled ? syncPort : disabledVideoProgressSyncPort;
