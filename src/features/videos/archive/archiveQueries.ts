import {
  type InfiniteData,
  infiniteQueryOptions,
  queryOptions,
  useInfiniteQuery,
  useQuery,
  useQueryClient,
} from '@tanstack/react-query';
import { useRef } from 'react';
import { queryKeys } from '@/core/cache/queryKeys';
import type { ArchiveItem, ArchivePage, ArchivePlaylist, WatchProvider } from './archive';
import { fetchPublicVideos } from './archiveApi';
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
} from './archiveOrder';

const CATALOG_STALE_MS = 300_000;
const PLAYLIST_STALE_MS = 60_000;
/** Keeps a query apart that has no playlist to ask for. */
const NO_PLAYLIST_ID = -2;

export const catalogOptions = queryOptions({
  queryKey: queryKeys.public('listPublicVideos', { page: 1, pageSize: PAGE_SIZE }),
  queryFn: () => fetchPublicVideos({ page: 1, pageSize: PAGE_SIZE }),
  staleTime: CATALOG_STALE_MS,
});

export interface ArchiveCatalog {
  playlists: ArchivePlaylist[];
  totalItems: number;
  stale: boolean;
  preferredProvider: WatchProvider | null;
}

interface LoadState {
  isPending: boolean;
  isError: boolean;
  isPaused: boolean;
}

/** Without a network nothing fails, and nothing comes. A cache that is still being read back counts as loading. */
const firstLoad = ({ isPending, isError, isPaused }: LoadState, enabled: boolean) => ({
  isLoading: enabled && isPending && !isPaused,
  isError: isError || (isPending && isPaused),
});

/** What the archive holds as a whole. */
export function useArchiveCatalog(enabled = true) {
  const {
    data: page,
    isPending,
    isError,
    isPaused,
    isFetching,
    error,
    refetch,
  } = useQuery({ ...catalogOptions, enabled });
  const catalog: ArchiveCatalog = {
    playlists: orderPlaylists(page?.playlists ?? []),
    totalItems: page?.totalItems ?? 0,
    stale: page?.stale ?? false,
    preferredProvider: page?.preferredProvider ?? null,
  };
  return { catalog, ...firstLoad({ isPending, isError, isPaused }, enabled), isFetching, error, refetch };
}

function playlistPagesOptions(playlist: ArchivePlaylist | null, startPage?: number) {
  const playlistId = playlist?.id ?? NO_PLAYLIST_ID;
  return infiniteQueryOptions({
    queryKey: queryKeys.public('listPublicVideos', { playlistId, pageSize: PAGE_SIZE, startPage }),
    queryFn: ({ pageParam }) =>
      fetchPublicVideos({
        page: pageParam,
        pageSize: PAGE_SIZE,
        playlistId: isAllFeed(playlist) ? undefined : playlistId,
      }),
    initialPageParam: Math.max(1, startPage ?? initialArchivePage()),
    getNextPageParam: (last) =>
      pageReachesContentEpoch(last) ? undefined : nextArchivePage(last.page, last.totalPages),
  });
}

export interface PlaylistVideosOptions {
  order?: FeedOrder;
  /** Where to begin, newest first. What lies before it is never loaded. */
  startPage?: number;
}

/** The items of one playlist, as far as its pages are loaded. */
export function usePlaylistVideos(
  playlist: ArchivePlaylist | null,
  enabled = true,
  { order = DEFAULT_FEED_ORDER, startPage }: PlaylistVideosOptions = {},
) {
  const queryClient = useQueryClient();
  const isWanted = enabled && playlist !== null;
  const options = playlistPagesOptions(playlist, startPage);
  const {
    data,
    isPending,
    isError,
    isPaused,
    error,
    hasNextPage,
    isFetchingNextPage,
    fetchNextPage,
    refetch,
  } = useInfiniteQuery({
    ...options,
    enabled: isWanted,
    staleTime: PLAYLIST_STALE_MS,
    // The catalogue's answer is the first page of the whole archive, so that the feed opens with one request.
    initialData: () => {
      const first = isAllFeed(playlist) ? queryClient.getQueryData(catalogOptions.queryKey) : undefined;
      return first && { pages: [first], pageParams: [first.page] };
    },
    initialDataUpdatedAt: () => queryClient.getQueryState(catalogOptions.queryKey)?.dataUpdatedAt,
    placeholderData: (previous, previousQuery) => {
      const { playlistId } = options.queryKey[2];
      return previousQuery?.queryKey[2].playlistId === playlistId ? previous : undefined;
    },
  });
  const pages = data?.pages ?? [];

  /** The loaded pages after which the next one was asked for. */
  const askedAfter = useRef<InfiniteData<ArchivePage> | null>(null);
  /** Says whether this call has started a load. */
  function requestNextPage(): boolean {
    if (!data || !hasNextPage || isFetchingNextPage || askedAfter.current === data) return false;
    askedAfter.current = data;
    fetchNextPage().finally(() => {
      if (askedAfter.current === data) askedAfter.current = null;
    });
    return true;
  }

  const items: ArchiveItem[] = mergePages(pages, order);
  return {
    items,
    stale: pages.some((page) => page.stale),
    ...firstLoad({ isPending, isError, isPaused }, isWanted),
    error,
    hasNextPage,
    isFetchingNextPage,
    totalItems: pages[0]?.totalItems ?? playlist?.itemCount ?? 0,
    requestNextPage,
    refetch,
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
