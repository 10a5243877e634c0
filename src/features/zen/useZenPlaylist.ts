import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { callServer } from '@/core/callServer';
import { publicQuery } from '@/core/serverQueries';
import { useIsForeground, useIsOnline } from '@/ui/hooks';
import { needsPlaylistRefresh } from './playlist';

/** The list itself can be older than others, because the app also checks whether it has changed. */
const STALE_AFTER_MS = 300_000;

const playlistQuery = publicQuery('getZenMusicPlaylist');

/** The published list. A cached one is available without a network. */
export function useZenPlaylist(enabled = true) {
  const isOnline = useIsOnline();
  const playlist = useQuery({ ...playlistQuery, staleTime: STALE_AFTER_MS, enabled });
  usePublishedUpdates(enabled && isOnline);
  return { ...playlist, staleAfterMs: STALE_AFTER_MS };
}

/** Checks whether the cached list is still the published one, whenever the app or the network returns. */
function usePublishedUpdates(enabled: boolean) {
  const queryClient = useQueryClient();
  const isForeground = useIsForeground();
  useEffect(() => {
    if (!enabled || !isForeground) return;
    let isMounted = true;
    async function check() {
      const status = await callServer('getZenMusicPlaylistStatus');
      const manifest = queryClient.getQueryData(playlistQuery.queryKey);
      if (!isMounted || !needsPlaylistRefresh(manifest, status)) return;
      await queryClient.invalidateQueries({ queryKey: playlistQuery.queryKey }, { cancelRefetch: false });
    }
    // After a failed check, the cached list is used until the next one.
    check().catch(() => {});
    return () => {
      isMounted = false;
    };
  }, [enabled, isForeground, queryClient]);
}
