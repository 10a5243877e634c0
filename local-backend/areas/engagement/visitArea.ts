/*
 * Counts views and likes by page key and reports them together with the number of comments. Events
 * write to the Map and the statistics read from it, while the comment count is taken from the
 * comment area on each request.
 */
import { isPageRef, pageRefKey } from '@/core/contract/pageRef';
import { defineArea, defineState } from '../../area';
import { invalid } from '../../problems';
import { countComments } from './commentArea';

interface PageVisits {
  views: number;
  /** Account IDs, or client IDs of users who are not signed in. */
  likedBy: Set<string>;
}

/** By page key. */
const visits = defineState(() => new Map<string, PageVisits>());

/** Views and likes of pages. */
export const visitArea = defineArea({
  state: visits,
  handlers: {
    getEngagementStats({ query, state }) {
      const refs = (query.get('refs') ?? '').split(',').filter(Boolean);
      return {
        items: refs.map((pageRef) => {
          // The given string is used as the key unchanged. A page without events yields zeros, not
          // an error.
          const page = visits(state).get(pageRef);
          return {
            pageRef,
            viewCount: page?.views ?? 0,
            likeCount: page?.likedBy.size ?? 0,
            commentCount: countComments(state, pageRef),
          };
        }),
      };
    },

    recordContentEngagementEvents({ body, caller, headers, state }) {
      const events = Array.isArray(body.events) ? body.events : [];
      // The whole batch is checked before anything is counted, so one bad reference rejects it
      // without partial changes.
      if (events.length === 0 || !events.every((event) => isPageRef(event?.pageRef))) {
        throw invalid({ events: 'what happened on which pages' });
      }
      for (const { pageRef, kind } of events) {
        const key = pageRefKey(pageRef);
        const page = visits(state).get(key) ?? { views: 0, likedBy: new Set() };
        visits(state).set(key, page);
        // Each view event counts, while repeated likes by one account count once.
        if (kind === 'view') page.views += 1;
        if (kind === 'like') page.likedBy.add(caller?.id ?? headers.get('x-client-id') ?? '');
      }
    },
  },
});
