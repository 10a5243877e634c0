import type { PageRef } from '../pageRef';
import { listOf, number, orNull, type Read, record, typed } from '../read';
import type { DomainOperations } from '../serverOperations';

/** Null stands for a count that is not known. */
const pageStats = record({
  commentCount: orNull(number),
  likeCount: orNull(number),
  viewCount: orNull(number),
});
export type PageStats = Read<typeof pageStats>;

export interface EngagementEvent {
  pageRef: PageRef;
  kind: 'view' | 'like' | 'playlist_start' | 'playlist_episode';
  meta?: Record<string, number>;
}

export const engagementOperations = {
  getEngagementStats: {
    /** Page references joined by commas. Each has its item in the answer, in the same order. */
    query: typed<{ refs: string }>(),
    answer: record({ items: listOf(pageStats) }),
  },
  recordContentEngagementEvents: { body: typed<{ events: readonly EngagementEvent[] }>() },
} satisfies DomainOperations;
