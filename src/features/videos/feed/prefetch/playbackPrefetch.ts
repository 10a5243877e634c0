import type { QueryClient } from '@tanstack/react-query';
import { youtubeIdOf } from '@/core/content/pageRef';
import type { ArchiveItem } from '@/core/contract/records/videos';
import {
  grantRenewsAt,
  isGrantUsable,
  memberGrantOptions,
  prefetchMemberPlayback,
  shouldRenewGrant,
} from '../../player/members/playbackGrant';
import { PLAYBACK_PREFETCH_LAYERS, playbackPrefetchCache } from '../../player/playbackPrefetchCache';
import { type VideoTraceRecord, videoTrace } from '../../player/playbackTrace';
import { startProbe } from '../../player/startProbe';

type Role = VideoTraceRecord['role'];

export interface PrefetchPlanEntry {
  index: number;
  role: Role;
}

/** The videos to preload, the most probable one first. */
export function prefetchPlan(count: number, index: number): PrefetchPlanEntry[] {
  if (!PLAYBACK_PREFETCH_LAYERS.resolve || index < 0 || index >= count) return [];
  const plan: PrefetchPlanEntry[] = [
    { index: index + 1, role: 'next' },
    { index, role: 'active' },
    { index: index - 1, role: 'previous' },
  ];
  return plan.filter((entry) => entry.index >= 0 && entry.index < count);
}

export interface PrefetchViewer {
  queryClient: QueryClient;
  userId: string | null;
  premiumFlagEnabled: boolean;
}

export const prefetchIdentity = (userId: string | null): string =>
  userId === null ? 'anonymous' : `user:${userId}`;

/** Prepares the videos around `index` one after the other. Returns when the first of their grants has to be renewed. */
export async function preloadAround(
  items: readonly ArchiveItem[],
  index: number,
  viewer: PrefetchViewer,
  signal: AbortSignal,
): Promise<number | null> {
  const renewals: number[] = [];
  for (const { index: place, role } of prefetchPlan(items.length, index)) {
    const item = items[place];
    const pageId = item && youtubeIdOf(item);
    if (!pageId) continue;
    if (item.access === 'members') {
      const renewsAt = await warmGrant(pageId, role, viewer, signal);
      if (renewsAt) renewals.push(renewsAt);
    } else if (item.links.video) {
      await warmFile(item.links.video, pageId, role, signal);
    }
    if (signal.aborted) return null;
  }
  return renewals.length > 0 ? Math.min(...renewals) : null;
}

async function warmGrant(
  pageId: string,
  role: Role,
  { queryClient, userId, premiumFlagEnabled }: PrefetchViewer,
  signal: AbortSignal,
): Promise<number | null> {
  if (userId === null || !premiumFlagEnabled) return null;
  const { queryKey } = memberGrantOptions(userId, pageId, premiumFlagEnabled);
  const since = Date.now();
  const known = queryClient.getQueryData(queryKey);
  const hit = known !== undefined && isGrantUsable(known) && !shouldRenewGrant(known);
  // The page of the active video renews its grant itself.
  const force = role !== 'active';
  if (!hit) await prefetchMemberPlayback(queryClient, userId, pageId, premiumFlagEnabled, { force });
  if (signal.aborted) return null;

  const grant = queryClient.getQueryData(queryKey);
  const ms = hit ? 0 : Date.now() - since;
  videoTrace({ pageId, kind: 'auth', ms, hit, ok: grant !== undefined, role });
  return grant && isGrantUsable(grant) ? grantRenewsAt(grant) : null;
}

async function warmFile(url: string, pageId: string, role: Role, signal: AbortSignal): Promise<void> {
  const since = Date.now();
  const known = playbackPrefetchCache.readProbe(url);
  const joined = known ? undefined : playbackPrefetchCache.joinProbe(url);
  const verdict = known ?? (await (joined ?? startProbe(url, pageId)));
  if (signal.aborted) return;
  const ms = known ? 0 : Date.now() - since;
  const hit = Boolean(known ?? joined);
  videoTrace({ pageId, kind: 'probe', ms, hit, ok: verdict === 'available', role });
}
