import AsyncStorage from '@react-native-async-storage/async-storage';
import { isRecord } from '@/core/isRecord';

export const PLAYLIST_POSITIONS_KEY = 'quillspire.videos.playlistPositions.v2';
/** Holds the one position that older versions of the app remembered. */
export const FEED_POSITION_KEY = 'quillspire.videos.lastPosition.v1';

/** An item in one playlist. */
export interface FeedPosition {
  playlistId: number;
  /** The archive's id of the item; null for none. */
  videoId: number | null;
  episodeNumber?: number;
  /** How many items the playlist had. */
  itemCount?: number;
}

/** By the playlist's id. */
type PositionMap = Record<string, FeedPosition>;

const isNumber = (value: unknown) => typeof value === 'number';
const isPosition = (value: unknown): value is FeedPosition =>
  isRecord(value) &&
  isNumber(value.playlistId) &&
  (value.videoId === null || isNumber(value.videoId)) &&
  [value.episodeNumber, value.itemCount].every((field) => field === undefined || isNumber(field));

/** What cannot be read counts as never written. */
async function read(key: string): Promise<unknown> {
  try {
    return JSON.parse((await AsyncStorage.getItem(key)) ?? 'null');
  } catch {
    return null;
  }
}

async function readPositions(): Promise<PositionMap> {
  const stored = await read(PLAYLIST_POSITIONS_KEY);
  if (!isRecord(stored)) return {};
  return Object.fromEntries(
    Object.entries(stored).filter(
      (entry): entry is [string, FeedPosition] =>
        isPosition(entry[1]) && entry[1].playlistId >= 0 && entry[0] === String(entry[1].playlistId),
    ),
  );
}

export function createFeedPositions() {
  let positions: PositionMap = {};
  let loading: Promise<void> | undefined;
  let lastWrite = Promise.resolve();

  const write = () => {
    lastWrite = lastWrite
      .then(loadPlaylistPositions)
      .then(() => AsyncStorage.setItem(PLAYLIST_POSITIONS_KEY, JSON.stringify(positions)))
      .catch(() => {});
    return lastWrite;
  };

  /** Takes what the device remembers in behind what was shown meanwhile. */
  async function takeIn() {
    const legacy = await read(FEED_POSITION_KEY);
    const older = isPosition(legacy) && legacy.playlistId >= 0 ? { [legacy.playlistId]: legacy } : null;
    positions = { ...(await readPositions()), ...older, ...positions };
    (older ? write() : lastWrite).then(() => AsyncStorage.removeItem(FEED_POSITION_KEY)).catch(() => {});
  }

  /** Reads the device's memory once. */
  function loadPlaylistPositions(): Promise<void> {
    loading ??= takeIn();
    return loading;
  }

  return {
    loadPlaylistPositions,
    get: (playlistId: number): FeedPosition | null => positions[playlistId] ?? null,
    savePlaylistPosition(position: FeedPosition): Promise<void> {
      positions = { ...positions, [position.playlistId]: position };
      return write();
    },
  };
}

/** Where the viewer has last been in each playlist. */
export const feedPositions = createFeedPositions();
