import { callWithoutSignOutCheck } from '@/core/callServer';
import type { VideoProgressRecord } from '@/core/contract/records/videos';
import { type ProgressMap, progressBatchIds } from './watchProgress';

/** Synchronises the watch progress with the user's account. */
export interface VideoProgressSyncPort {
  enabled: boolean;
  /** Returns the record that the server has now. */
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
  push: ({ videoId, ...body }) =>
    callWithoutSignOutCheck('upsertVideoProgress', { params: { videoId }, body }),
  async pull(videoIds) {
    const ids = progressBatchIds(videoIds);
    if (ids.length === 0) return {};
    const { items } = await callWithoutSignOutCheck('getVideoProgressBatch', {
      params: { videoIds: ids.join(',') },
    });
    return Object.fromEntries(items.map((record) => [record.videoId, record]));
  },
};

export const createVideoProgressSyncPort = (enabled: boolean): VideoProgressSyncPort =>
  enabled ? syncPort : disabledVideoProgressSyncPort;
