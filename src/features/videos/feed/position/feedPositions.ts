import { isRecord } from '@/core/isRecord';
import { createDeviceRecord } from '@/core/storage/deviceRecord';
import { DEVICE_KEYS } from '@/core/storage/keys';

export interface FeedPosition {
  playlistId: number;
  /** The video's ID in the archive, or null. */
  videoId: number | null;
  episodeNumber?: number;
}

/** The keys are playlist IDs. */
type PositionMap = Record<string, FeedPosition>;

const isNumber = (value: unknown) => typeof value === 'number';
const isPosition = (value: unknown): value is FeedPosition =>
  isRecord(value) &&
  isNumber(value.playlistId) &&
  value.playlistId >= 0 &&
  (value.videoId === null || isNumber(value.videoId)) &&
  (value.episodeNumber === undefined || isNumber(value.episodeNumber));

const withPosition = (positions: PositionMap, position: FeedPosition): PositionMap => ({
  ...positions,
  [position.playlistId]: position,
});

const readPositions = (stored: unknown): PositionMap =>
  Object.fromEntries(
    Object.entries(isRecord(stored) ? stored : {}).filter(
      (entry): entry is [string, FeedPosition] =>
        isPosition(entry[1]) && entry[0] === String(entry[1].playlistId),
    ),
  );

export function createFeedPositions() {
  const record = createDeviceRecord<PositionMap>({
    key: DEVICE_KEYS.feedPositions,
    empty: {},
    read: readPositions,
    former: {
      key: DEVICE_KEYS.formerFeedPosition,
      merge: (former, positions) => (isPosition(former) ? withPosition(positions, former) : positions),
    },
  });
  return {
    loadPlaylistPositions: record.load,
    get: (playlistId: number): FeedPosition | null => record.getState().value[playlistId] ?? null,
    savePlaylistPosition: (position: FeedPosition): Promise<void> =>
      record.change((positions) => withPosition(positions, position)),
  };
}

/** The user's last position in each playlist. */
export const feedPositions = createFeedPositions();
