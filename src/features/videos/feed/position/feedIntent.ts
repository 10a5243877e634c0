import type { ArchiveItem } from '@/core/contract/records/videos';
import type { LoginIntent } from '@/shell/session/loginIntent';

/** Asks the feed to open a video. Each new `requestId` opens it again. */
export interface FeedIntent {
  requestId: string;
  playlistId: number;
  archiveId: number;
  /** Helps to find the page of the playlist that contains the video. */
  episodeNumber?: number;
}

/** The intent as parameters of the feed's route. */
export type FeedIntentParams = Partial<Record<keyof FeedIntent, string>>;

const isInteger = (value: number, min: number) => Number.isInteger(value) && value >= min;

export function readFeedIntent({
  requestId,
  playlistId,
  archiveId,
  episodeNumber,
}: FeedIntentParams): FeedIntent | null {
  const target = { playlistId: Number(playlistId), archiveId: Number(archiveId) };
  if (!requestId || !isInteger(target.playlistId, 0) || !isInteger(target.archiveId, 1)) return null;
  const episode = Number(episodeNumber);
  return { requestId, ...target, ...(isInteger(episode, 1) && { episodeNumber: episode }) };
}

type Target = Pick<ArchiveItem, 'id' | 'playlist' | 'episodeNumber'>;

/** The route that opens the feed at a video. */
export const feedRouteOf = ({ id, playlist, episodeNumber }: Target, requestId: string) =>
  ({
    pathname: '/(main)/(tabs)/videos',
    params: {
      requestId,
      playlistId: String(playlist.id),
      archiveId: String(id),
      ...(episodeNumber > 0 && { episodeNumber: String(episodeNumber) }),
    },
  }) as const satisfies LoginIntent;

/** The route that opens the feed at a video, even if the last request was for the same one. */
export const unifiedFeedIntent = (item: Target, source: 'video' | 'premium' = 'video') =>
  feedRouteOf(item, `${source}-${item.id}-${Date.now()}`);
