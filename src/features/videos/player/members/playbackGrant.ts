import { type QueryClient, queryOptions } from '@tanstack/react-query';
import { queryKeys } from '@/core/cache/queryKeys';
import { callServer } from '@/core/callServer';
import type { PlaybackGrant } from '@/core/contract/records/videos';
import { isApiError, serverClock } from '@/core/operations';

/** Timers do not support much longer delays. */
export const MAX_TIMER_MS = 2_147_000_000;

const CACHE_TIME_MS = 24 * 60 * 60 * 1000;
const RETRY_DELAY_MS = 800;
/** After these responses, a retry would fail too. */
const FINAL_STATUSES = [401, 403, 404, 422];

export class PremiumPlaybackUnavailableError extends Error {
  override readonly name = 'PremiumPlaybackUnavailableError';
  constructor(readonly reason: 'flag-off') {
    super(`premium native playback unavailable (${reason})`);
  }
}

interface FlagState {
  flagEnabled: boolean;
}

export function assertPremiumPlayable({ flagEnabled }: FlagState): void {
  if (!flagEnabled) throw new PremiumPlaybackUnavailableError('flag-off');
}

export async function createPlaybackGrant(videoId: string, flag: FlagState): Promise<PlaybackGrant> {
  assertPremiumPlayable(flag);
  return callServer('createNativePlaybackGrant', { body: { videoId } });
}

/** Loads the captions of a members-only video as WebVTT. The server requires a valid grant. */
export async function fetchPremiumCaptions(
  videoId: string,
  language: string,
  flag: FlagState,
): Promise<string> {
  assertPremiumPlayable(flag);
  return callServer('getPremiumVideoCaptions', { params: { videoId, language } });
}

type GrantTimes = Pick<PlaybackGrant, 'expiresAt' | 'renewAfter'>;

/** By the device's clock, in milliseconds. 0 if there is no grant, or if its time is invalid. */
export const grantExpiresAt = (grant: GrantTimes | null | undefined): number =>
  serverClock.toDeviceTime(grant?.expiresAt ?? '') || 0;

export const grantRenewsAt = (grant: GrantTimes | null | undefined): number =>
  serverClock.toDeviceTime(grant?.renewAfter ?? '') || grantExpiresAt(grant);

export const isGrantUsable = (grant: GrantTimes | null | undefined, now = Date.now()): boolean =>
  grantExpiresAt(grant) > now;

export const shouldRenewGrant = (grant: GrantTimes, now = Date.now()): boolean =>
  grantRenewsAt(grant) <= now && isGrantUsable(grant, now);

export const shouldRetryGrant = (failureCount: number, error: Error): boolean =>
  failureCount < 1 && !(isApiError(error) && FINAL_STATUSES.includes(error.status));

export const grantKey = (userId: string, videoId: string) =>
  queryKeys.user(userId, 'createNativePlaybackGrant', { videoId });

export const memberGrantOptions = (userId: string, videoId: string, flagEnabled: boolean) =>
  queryOptions({
    queryKey: grantKey(userId, videoId),
    queryFn: () => createPlaybackGrant(videoId, { flagEnabled }),
    // Fresh until the grant expires.
    staleTime: ({ state }) => Math.max(0, grantExpiresAt(state.data) - state.dataUpdatedAt),
    gcTime: CACHE_TIME_MS,
    retry: shouldRetryGrant,
    retryDelay: RETRY_DELAY_MS,
  });

/**
 * Requests a grant before its video is shown. With `force`, it also replaces a valid grant. An error is ignored here,
 * and shown when the video needs the grant.
 */
export async function prefetchMemberPlayback(
  queryClient: QueryClient,
  userId: string,
  videoId: string,
  flagEnabled: boolean,
  { force = false } = {},
): Promise<void> {
  if (!flagEnabled) return;
  const options = memberGrantOptions(userId, videoId, flagEnabled);
  await queryClient.prefetchQuery(force ? { ...options, staleTime: 0 } : options);
}

/**
 * Returns when to request the next grant: first when the renewal is due, and once more when the grant has expired.
 * `mark` identifies this attempt. The caller passes the last mark as `done`, so that no attempt is repeated.
 */
export function nextGrantRenewal(
  grant: PlaybackGrant,
  done: string | null,
): { mark: string; at: number } | null {
  const renewal = `${grant.videoId}:${grant.grantId}`;
  const expiry = `${renewal}:expiry`;
  if (done === expiry) return null;
  const expiresAt = grantExpiresAt(grant);
  return done === renewal
    ? { mark: expiry, at: expiresAt }
    : { mark: renewal, at: Math.min(grantRenewsAt(grant), expiresAt) };
}
