import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useMemo } from 'react';
import { firstRowAfterGap, refetchRows } from '@/core/cache/pagedListOptions';
import { useUserPages } from '@/core/serverQueries';
import { useFlag } from '@/core/services';
import type { ServerPages } from '@/ui/state';
import { joinPages } from '../list/joinPages';
import { assistantResults, type MessageSearchResult, messageResult, noticeResults } from './searchRows';

/** Looks through each page once, however many follow it. */
function lookOnce<Item>(find: (items: readonly Item[]) => MessageSearchResult[]) {
  const found = new WeakMap<object, MessageSearchResult[]>();
  return (page: { items: Item[] }) => {
    const results = found.get(page) ?? find(page.items);
    found.set(page, results);
    return results;
  };
}

/**
 * The server does not search by title, so such a list is looked through here, to its end. What is found on the way is
 * shown at once, and for the next words only what is new is read.
 */
function useTitles<Item>(
  list: ServerPages<{ pages: { items: Item[] }[] }>,
  words: string,
  find: (items: readonly Item[]) => MessageSearchResult[],
): { rows: MessageSearchResult[]; query: ServerPages } {
  const { data, error, isFetching, hasNextPage } = list;
  const queryClient = useQueryClient();
  const gap = firstRowAfterGap(data);
  const isWhole = data !== undefined && !hasNextPage && gap === undefined;

  const goOn = useEffectEvent(() => {
    if (words === '' || data === undefined || isFetching || error) return;
    if (gap !== undefined) refetchRows(queryClient, [gap]);
    else if (hasNextPage) list.fetchNextPage();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each page is followed by the next
  useEffect(() => goOn(), [words, data, isFetching]);

  const lookForNews = useEffectEvent(() => {
    if (words !== '' && isWhole) list.refetch({ cancelRefetch: false });
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each search
  useEffect(() => lookForNews(), [words]);

  const findIn = useMemo(() => lookOnce(find), [find]);
  const rows = (data?.pages ?? []).flatMap(findIn);
  return {
    rows,
    query: {
      ...list,
      // That there is nothing, only the whole list can say.
      data: isWhole || rows.length > 0 ? data : undefined,
      hasNextPage: false,
      isFetchingNextPage: !isWhole && isFetching,
      isFetchNextPageError: false,
    },
  };
}

export type SearchLane = MessageSearchResult['lane'] | 'all';

/** What was written in conversations, and how notices and tickets are called. */
export function useMessageSearch(words: string, lane: SearchLane) {
  const enabled = words !== '';
  const hasAssistant = useFlag('ai_features');
  const messages = useUserPages('searchMessagingMessages', { params: { q: words }, enabled, staleTime: 0 });
  const titles = { purpose: 'titles', staleTime: 0 };
  const talks = useTitles(
    useUserPages('listConversations', { ...titles, enabled: enabled && hasAssistant }),
    words,
    (items) => assistantResults(items, words),
  );
  const notices = useTitles(useUserPages('listInboxThreads', { ...titles, enabled }), words, (items) =>
    noticeResults(items, words),
  );

  const hits =
    messages.data?.pages.flatMap(({ items }) => items.map((hit) => messageResult(hit, words))) ?? [];
  const all = [
    ...(hasAssistant ? [{ label: '助理' as const, ...talks }] : []),
    { label: '私信' as const, rows: hits, query: messages },
    { label: '通知' as const, ...notices },
  ];
  const shown = lane === 'all' ? all : all.filter(({ label }) => label === lane);
  const rows = shown.flatMap((each) => each.rows);
  const query = joinPages(
    shown.map((each) => each.query),
    rows.length > 0,
  );
  return {
    rows,
    query,
    failing: query.data ? all.filter((each) => each.query.error).map(({ label }) => label) : [],
    searchAgain: () => {
      for (const each of all) if (each.query.error) each.query.refetch();
    },
  };
}
