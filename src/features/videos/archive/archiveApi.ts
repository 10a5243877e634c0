import { withDisplayTitle } from '@/core/content/contentTitle';
import { type PageRef, statsRef } from '@/core/content/pageRef';
import { unwrap } from '@/core/operations';
import { services } from '@/core/services';
import type { ArchivePage, EngagementEvent, EngagementStats } from './archive';
import { PAGE_SIZE } from './archiveOrder';

const MAX_STATS_REFS = 50;

export interface ArchivePageOptions {
  page?: number;
  pageSize?: number;
  playlistId?: number;
  /** A text to search for. */
  q?: string;
}

export async function fetchPublicVideos({
  page = 1,
  pageSize = PAGE_SIZE,
  playlistId,
  q,
}: ArchivePageOptions = {}): Promise<ArchivePage> {
  const query = { page, pageSize, playlistId, q: q || undefined };
  const answer = unwrap(await services().invoke<ArchivePage>('listPublicVideos', { params: { query } }));
  return { ...answer, items: answer.items.map(withDisplayTitle) };
}

/** The WebVTT text of a free video. */
export async function fetchPublicCaptions(videoId: string, language: string): Promise<string> {
  const params = { path: { videoId, language } };
  return unwrap(await services().invoke<string>('getPublicVideoCaptions', { params, parseAs: 'text' }));
}

export async function fetchEngagementStats(refs: readonly PageRef[]): Promise<EngagementStats> {
  const query = { refs: refs.slice(0, MAX_STATS_REFS).map(statsRef).join(',') };
  return unwrap(await services().invoke<EngagementStats>('getEngagementStats', { params: { query } }));
}

export async function sendEngagementEvents(events: readonly EngagementEvent[]): Promise<void> {
  await services().invoke('recordContentEngagementEvents', { body: { events } });
}
