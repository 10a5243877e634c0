import {
  infiniteQueryOptions,
  type QueryClient,
  queryOptions,
  useInfiniteQuery,
  useQuery,
  useQueryClient,
} from '@tanstack/react-query';
import { useMemo } from 'react';
import { pagedListOptions } from '@/core/cache/pagedListOptions';
import { queryKeys } from '@/core/cache/queryKeys';
import type {
  ArchiveItem,
  ArchivePage,
  ArchivePlaylist,
  WatchProvider,
} from '@/core/contract/records/videos';
import { fetchCatalogPage, fetchPublicVideos } from './archiveApi';
import {
  DEFAULT_FEED_ORDER,
  type FeedOrder,
  initialArchivePage,
  isAllFeed,
  mergePages,
  nextArchivePage,
  orderPlaylists,
  PAGE_SIZE,
  pageReachesContentEpoch,
  previousArchivePage,
} from './archiveOrder';

const CATALOG_STALE_MS = 300_000;
export const PLAYLIST_STALE_MS = 60_000;
/** Keeps a query apart that has no playlist to ask for. */
const NO_PLAYLIST_ID = -2;

export const catalogOptions = queryOptions({
  queryKey: queryKeys.public('listPublicVideos', { page: 1, pageSize: PAGE_SIZE }),
  queryFn: () => fetchCatalogPage({ page: 1, pageSize: PAGE_SIZE }),
  staleTime: CATALOG_STALE_MS,
});

/** A page of the whole archive. The first one is the catalogue's too: who asks for both at a time sends one request. */
const fetchAll = async (client: QueryClient, page: number): Promise<ArchivePage> =>
  page === 1
    ? { ...(await client.fetchQuery({ ...catalogOptions, staleTime: 0 })), playlists: [] }
    : fetchPublicVideos({ page, pageSize: PAGE_SIZE });

export interface ArchiveCatalog {
  playlists: ArchivePlaylist[];
  totalItems: number;
  stale: boolean;
  preferredProvider: WatchProvider | null;
}

/** What the archive holds as a whole. */
export function useArchiveCatalog(enabled = true) {
  const query = useQuery({ ...catalogOptions, enabled });
  const page = query.data;
  const catalog: ArchiveCatalog = {
    playlists: orderPlaylists(page?.playlists ?? []),
    totalItems: page?.totalItems ?? 0,
    stale: page?.stale ?? false,
    preferredProvider: page?.preferredProvider ?? null,
  };
  return { catalog, query };
}

interface ArchiveList {
  /** Left out, it is the whole archive. */
  playlistId?: number;
  /** A text to search for. */
  q?: string;
  startPage?: number;
}

const isWhole = ({ playlistId, q }: ArchiveList) => playlistId === undefined && q === undefined;

/**
 * A list of the archive, from one of its pages on. Those that begin with the first are the same list on every
 * screen.
 */
function archivePagesOptions({ playlistId, q, startPage = initialArchivePage() }: ArchiveList) {
  return infiniteQueryOptions({
    queryKey: queryKeys.public('listPublicVideos', {
      playlistId,
      q,
      pageSize: PAGE_SIZE,
      startPage: startPage > 1 ? startPage : undefined,
    }),
    queryFn: ({ pageParam: page, client }) =>
      isWhole({ playlistId, q }) ? fetchAll(client, page) : fetchPublicVideos({ page, playlistId, q }),
    initialPageParam: startPage,
    getNextPageParam: (last, _pages, page) =>
      pageReachesContentEpoch(last) ? undefined : nextArchivePage(page, last.totalPages),
    getPreviousPageParam: (_first, _pages, page) => previousArchivePage(page),
    ...pagedListOptions,
  });
}

/** A list of the archive, as far as its pages are loaded. */
export function useArchivePages(list: ArchiveList, enabled = true) {
  const queryClient = useQueryClient();
  return useInfiniteQuery({
    ...archivePagesOptions(list),
    enabled,
    staleTime: PLAYLIST_STALE_MS,
    // The catalogue's answer is the first page of the whole archive, so that the feed opens with one request.
    initialData: () => {
      const first = isWhole(list) ? queryClient.getQueryData(catalogOptions.queryKey) : undefined;
      return first && { pages: [first], pageParams: [first.page] };
    },
    initialDataUpdatedAt: () => queryClient.getQueryState(catalogOptions.queryKey)?.dataUpdatedAt,
    placeholderData: (previous, previousQuery) => {
      const { playlistId, q } = previousQuery?.queryKey[2] ?? {};
      return previousQuery && playlistId === list.playlistId && q === list.q ? previous : undefined;
    },
  });
}

const listOfPlaylist = (playlist: ArchivePlaylist | null, startPage?: number): ArchiveList => ({
  playlistId: isAllFeed(playlist) ? undefined : (playlist?.id ?? NO_PLAYLIST_ID),
  startPage,
});

export const playlistPagesOptions = (playlist: ArchivePlaylist, startPage?: number) =>
  archivePagesOptions(listOfPlaylist(playlist, startPage));

export interface PlaylistVideosOptions {
  order?: FeedOrder;
  /** Where to begin, newest first. */
  startPage?: number;
}

/** What the archive holds beyond one end of the loaded items. */
export interface ListEnd {
  hasMore: boolean;
  isLoading: boolean;
  /** Loads one more page, unless something is being loaded already. */
  load: () => void;
}

/** The items of one playlist, as far as its pages are loaded. */
export function usePlaylistVideos(
  playlist: ArchivePlaylist | null,
  enabled = true,
  { order = DEFAULT_FEED_ORDER, startPage }: PlaylistVideosOptions = {},
) {
  const queryClient = useQueryClient();
  const isWanted = enabled && playlist !== null;
  const list = listOfPlaylist(playlist, startPage);
  const query = useArchivePages(list, isWanted);
  const {
    data,
    isPending,
    isError,
    isPaused,
    isFetching,
    isPlaceholderData,
    hasPreviousPage,
    isFetchingPreviousPage,
    fetchPreviousPage,
    hasNextPage,
    isFetchingNextPage,
    fetchNextPage,
  } = query;
  const pages = data?.pages ?? [];
  // The same list until something in it changes: what follows it begins anew with another.
  const items: ArchiveItem[] = useMemo(() => mergePages(data?.pages ?? [], order), [data, order]);

  const endOf = (hasMore: boolean, isLoading: boolean, loadPage: () => unknown): ListEnd => ({
    hasMore: hasMore && !isPlaceholderData,
    isLoading,
    load() {
      const isIdle = queryClient.getQueryState(archivePagesOptions(list).queryKey)?.fetchStatus === 'idle';
      if (hasMore && !isPlaceholderData && isIdle) loadPage();
    },
  });

  return {
    items,
    query,
    stale: pages.some((page) => page.stale),
    isLoading: isWanted && isPending && !isPaused,
    isError: isError || (isPending && isPaused),
    isFetching,
    /** Whether the last load has failed, or waits for a network. */
    isStuck: isError || isPaused,
    newer: endOf(hasPreviousPage, isFetchingPreviousPage, fetchPreviousPage),
    older: endOf(hasNextPage, isFetchingNextPage, fetchNextPage),
    totalItems: pages[0]?.totalItems ?? playlist?.itemCount ?? 0,
    /** How many newer ones are not loaded. */
    newerCount: PAGE_SIZE * ((data?.pageParams[0] ?? 1) - 1),
  };
}

export type PlaylistVideos = ReturnType<typeof usePlaylistVideos>;

/** Loads the first pages of playlists that are likely to be opened next. */
export function usePrefetchPlaylists() {
  const queryClient = useQueryClient();
  return (playlists: readonly ArchivePlaylist[]): void => {
    for (const playlist of playlists) queryClient.prefetchInfiniteQuery(playlistPagesOptions(playlist));
  };
}
