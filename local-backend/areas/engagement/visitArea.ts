import { isPageRef, pageRefKey } from '@/core/contract/pageRef';
import { defineArea, remember } from '../../area';
import { invalid } from '../../problems';
import { countComments } from './commentArea';

interface PageVisits {
  views: number;
  /** Who likes it: an account or, for somebody unknown, an installation of the app. */
  likedBy: Set<string>;
}

/** By the page's reference. */
const visits = remember(() => new Map<string, PageVisits>());

/** What people do with pages, and how much of that there has been. */
export const visitArea = defineArea({
  state: visits,
  handlers: {
    getEngagementStats({ query, state }) {
      const refs = (query.get('refs') ?? '').split(',').filter(Boolean);
      return {
        items: refs.map((pageRef) => {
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
      if (events.length === 0 || !events.every((event) => isPageRef(event?.pageRef))) {
        throw invalid({ events: 'what happened on which pages' });
      }
      for (const { pageRef, kind } of events) {
        const key = pageRefKey(pageRef);
        const page = visits(state).get(key) ?? { views: 0, likedBy: new Set() };
        visits(state).set(key, page);
        if (kind === 'view') page.views += 1;
        if (kind === 'like') page.likedBy.add(caller?.id ?? headers.get('x-client-id') ?? '');
      }
    },
  },
});
