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
/** Used in the cache key while there is no playlist. Nothing is requested then. */
const NO_PLAYLIST_ID = -2;

export const catalogOptions = queryOptions({
  queryKey: queryKeys.public('listPublicVideos', { page: 1, pageSize: PAGE_SIZE }),
  queryFn: () => fetchCatalogPage({ page: 1, pageSize: PAGE_SIZE }),
  staleTime: CATALOG_STALE_MS,
});

/**
 * Loads a page of the whole archive. The first one comes from the catalogue's query, so that both share one request.
 */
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

/** Loads the playlists and the size of the archive. */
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
  /** Omit it for the whole archive. */
  playlistId?: number;
  /** Search text. */
  q?: string;
  startPage?: number;
}

const isWhole = ({ playlistId, q }: ArchiveList) => playlistId === undefined && q === undefined;

/** The query for a list of the archive. All screens that start at page 1 share its cache entry. */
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

/** Loads a list of the archive page by page. */
export function useArchivePages(list: ArchiveList, enabled = true) {
  const queryClient = useQueryClient();
  return useInfiniteQuery({
    ...archivePagesOptions(list),
    enabled,
    staleTime: PLAYLIST_STALE_MS,
    // The catalogue contains the first page of the whole archive. Use it, so that the feed opens with a single request.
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
  /** The page to load first. Page 1 has the newest videos. */
  startPage?: number;
}

/** The items that are not loaded yet, before or after the loaded ones. */
export interface ListEnd {
  hasMore: boolean;
  isLoading: boolean;
  /** Loads one more page, unless a request is already running. */
  load: () => void;
}

/** Loads the videos of a playlist page by page. */
export function usePlaylistVideos(
  playlist: ArchivePlaylist | null,
  enabled = true,
  { order = DEFAULT_FEED_ORDER, startPage }: PlaylistVideosOptions = {},
) {
  const queryClient = useQueryClient();
  const isEnabled = enabled && playlist !== null;
  const list = listOfPlaylist(playlist, startPage);
  const query = useArchivePages(list, isEnabled);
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
  // Memoised, because some effects run again whenever the list is a new array.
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
    isLoading: isEnabled && isPending && !isPaused,
    isError: isError || (isPending && isPaused),
    isFetching,
    /** Whether the last request has failed, or waits for the network. */
    isStuck: isError || isPaused,
    newer: endOf(hasPreviousPage, isFetchingPreviousPage, fetchPreviousPage),
    older: endOf(hasNextPage, isFetchingNextPage, fetchNextPage),
    totalItems: pages[0]?.totalItems ?? playlist?.itemCount ?? 0,
    /** How many newer videos are not loaded. */
    newerCount: PAGE_SIZE * ((data?.pageParams[0] ?? 1) - 1),
  };
}

export type PlaylistVideos = ReturnType<typeof usePlaylistVideos>;

/** Preloads the first page of playlists that the user is likely to open next. */
export function usePrefetchPlaylists() {
  const queryClient = useQueryClient();
  return (playlists: readonly ArchivePlaylist[]): void => {
    for (const playlist of playlists) queryClient.prefetchInfiniteQuery(playlistPagesOptions(playlist));
  };
}
