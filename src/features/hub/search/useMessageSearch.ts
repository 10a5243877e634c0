import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useMemo } from 'react';
import { firstRowAfterGap, refetchRows } from '@/core/cache/pagedListOptions';
import { useUserPages } from '@/core/serverQueries';
import { useFlag } from '@/core/services';
import type { ServerPages } from '@/ui/state/serverQuery';
import { combineLists } from '../list/combineLists';
import { assistantResults, type MessageSearchResult, messageResult, noticeResults } from './searchRows';

/** Searches each page of a list once, even when more pages are loaded. */
function searchPagesOnce<Item>(find: (items: readonly Item[]) => MessageSearchResult[]) {
  const found = new WeakMap<object, MessageSearchResult[]>();
  return (page: { items: Item[] }) => {
    const results = found.get(page) ?? find(page.items);
    found.set(page, results);
    return results;
  };
}

/**
 * The server cannot search by title, so this loads the whole list page by page, and searches it here. Results are shown
 * as soon as they are found. The next search loads only new rows, and retries what has failed.
 */
function useTitleSearch<Item>(
  list: ServerPages<{ pages: { items: Item[] }[] }>,
  searchText: string,
  find: (items: readonly Item[]) => MessageSearchResult[],
): { rows: MessageSearchResult[]; query: ServerPages } {
  const { data, error, isFetching, hasNextPage } = list;
  const queryClient = useQueryClient();
  const gap = firstRowAfterGap(data);
  const isWhole = data !== undefined && !hasNextPage && gap === undefined;

  const loadMore = useEffectEvent(() => {
    if (searchText === '' || data === undefined || isFetching || error) return;
    if (gap !== undefined) refetchRows(queryClient, [gap]);
    else if (hasNextPage) list.fetchNextPage();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each loaded page is followed by the next
  useEffect(() => loadMore(), [searchText, data, isFetching]);

  const loadNewRows = useEffectEvent(() => {
    if (searchText !== '' && (isWhole || error)) list.refetch({ cancelRefetch: false });
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each search
  useEffect(() => loadNewRows(), [searchText]);

  const findIn = useMemo(() => searchPagesOnce(find), [find]);
  const rows = (data?.pages ?? []).flatMap(findIn);
  return {
    rows,
    query: {
      ...list,
      // Only the whole list can show that there is no result.
      data: isWhole || rows.length > 0 ? data : undefined,
      hasNextPage: false,
      isFetchingNextPage: !isWhole && isFetching,
      isFetchNextPageError: false,
    },
  };
}

export type SearchCategory = MessageSearchResult['category'] | 'all';

/** Searches the texts of private messages, and the titles of assistant conversations, notices and tickets. */
export function useMessageSearch(searchText: string, category: SearchCategory) {
  const enabled = searchText !== '';
  const hasAssistant = useFlag('ai_features');
  const messages = useUserPages('searchMessagingMessages', {
    params: { q: searchText },
    enabled,
    staleTime: 0,
  });
  const titles = { purpose: 'titles', staleTime: 0 };
  const conversations = useTitleSearch(
    useUserPages('listConversations', { ...titles, enabled: enabled && hasAssistant }),
    searchText,
    (items) => assistantResults(items, searchText),
  );
  const notices = useTitleSearch(
    useUserPages('listInboxThreads', { ...titles, enabled }),
    searchText,
    (items) => noticeResults(items, searchText),
  );

  const hits =
    messages.data?.pages.flatMap(({ items }) => items.map((hit) => messageResult(hit, searchText))) ?? [];
  const all = [
    ...(hasAssistant ? [{ label: '助理' as const, ...conversations }] : []),
    { label: '私信' as const, rows: hits, query: messages },
    { label: '通知' as const, ...notices },
  ];
  const shown = category === 'all' ? all : all.filter(({ label }) => label === category);
  const rows = shown.flatMap((each) => each.rows);
  const query = combineLists(
    shown.map((each) => each.query),
    rows.length > 0,
  );
  return {
    rows,
    query,
    failed: query.data ? all.filter((each) => each.query.error).map(({ label }) => label) : [],
    retryFailed: () => {
      for (const each of all) if (each.query.error) each.query.refetch();
    },
  };
}
