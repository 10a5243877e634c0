import { useInfiniteQuery } from '@tanstack/react-query';
import { pagedListOptions } from '@/core/cache/pagedListOptions';
import { queryKeys } from '@/core/cache/queryKeys';
import { callServer } from '@/core/callServer';
import { usePublicQuery, useUserQuery } from '@/core/serverQueries';

const PAGE_SIZE = 20;
const LIST_STALE_MS = 300_000;

/** All scriptures, page by page. The server does not return their number. */
export const useScripturePages = () =>
  useInfiniteQuery({
    queryKey: queryKeys.public('listScripturePages', { pageSize: PAGE_SIZE }),
    async queryFn({ pageParam: page }) {
      const { items } = await callServer('listScripturePages', { params: { page, pageSize: PAGE_SIZE } });
      return { items: items.filter((item) => item !== null), isLast: items.length < PAGE_SIZE };
    },
    initialPageParam: 1,
    getNextPageParam: ({ isLast }, _pages, page) => (isLast ? undefined : page + 1),
    ...pagedListOptions,
    staleTime: LIST_STALE_MS,
  });

export const useScripturePage = (slug: string) =>
  usePublicQuery('getScripturePage', { params: { slug }, enabled: slug !== '' });

/** The same text for signed-in users, who can save excerpts of it. It is not cached after the reader has closed. */
export const useScriptureReaderDocument = (
  slug: string,
  contentLocale: 'zh-Hans' | 'zh-Hant',
  enabled = true,
) =>
  useUserQuery('getScriptureReaderDocument', {
    params: { slug, contentLocale },
    enabled: enabled && slug !== '',
    gcTime: 0,
    retry: false,
  });
