import { useState } from 'react';
import { ignoreNextTapHere } from '@/ui/press/ignoredTaps';

/** Which of the feed's pickers is open. It closes when the video goes to fullscreen or comes back. */
export function useFeedDrawer(isFullscreen: boolean) {
  const [drawer, setDrawer] = useState<{ name: 'playlists' | 'episodes'; isFullscreen: boolean } | null>(
    null,
  );
  if (drawer && drawer.isFullscreen !== isFullscreen) setDrawer(null);
  const open = drawer?.name ?? null;
  const close = () => setDrawer(null);
  return {
    open,
    close,
    openPlaylists: () => setDrawer({ name: 'playlists', isFullscreen }),
    /** In fullscreen the button stands over the panel that it has opened. */
    toggleEpisodes() {
      setDrawer(open === 'episodes' ? null : { name: 'episodes', isFullscreen });
      ignoreNextTapHere();
    },
  };
}

export type FeedDrawer = ReturnType<typeof useFeedDrawer>;
