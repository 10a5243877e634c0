import { useQuery } from '@tanstack/react-query';
import { queryKeys } from '@/core/cache/queryKeys';
import { callServer } from '@/core/callServer';
import type { InboxThread } from '@/core/contract/records/inbox';
import { useUserPages } from '@/core/serverQueries';
import { usePrincipal } from '@/core/services';
import { goesOn, joinPages } from '../list/joinPages';
import { messageResult, noticeResults } from './searchRows';

/** The server does not search notices, so all of them are looked through here. */
async function readAllThreads(): Promise<InboxThread[]> {
  const threads: InboxThread[] = [];
  const seen = new Set<string>();
  let cursor: string | undefined;
  do {
    const page = await callServer('listInboxThreads', { params: { cursor } });
    threads.push(...page.items);
    cursor = page.nextCursor ?? undefined;
    if (cursor && seen.has(cursor)) break;
    if (cursor) seen.add(cursor);
  } while (cursor);
  return threads;
}

const ONE_PAGE = {
  hasNextPage: false,
  isFetchingNextPage: false,
  isFetchNextPageError: false,
  fetchNextPage: () => {},
};

/** What was written in conversations, and how notices and tickets are called. */
export function useMessageSearch(words: string) {
  const userId = usePrincipal();
  const enabled = words !== '';
  const messages = useUserPages('searchMessagingMessages', { params: { q: words }, enabled, staleTime: 0 });
  const notices = useQuery({
    queryKey: [...queryKeys.user(userId ?? 'anonymous', 'listInboxThreads'), 'all'],
    queryFn: readAllThreads,
    enabled: userId != null && enabled,
    staleTime: 0,
  });

  const found = messages.data?.pages.flatMap(({ items }) => items.map(messageResult)) ?? [];
  // They would be pushed away by the next page of messages.
  const rows = goesOn(messages) ? found : [...found, ...noticeResults(notices.data ?? [], words)];
  const lanes = [
    { label: '私信', query: messages },
    { label: '通知', query: { ...notices, ...ONE_PAGE } },
  ];
  const query = joinPages(
    lanes.map((lane) => lane.query),
    rows.length > 0,
  );
  return {
    rows,
    query,
    failing: query.data ? lanes.filter((lane) => lane.query.error).map(({ label }) => label) : [],
    searchAgain: () => {
      for (const lane of lanes) if (lane.query.error) lane.query.refetch();
    },
  };
}
