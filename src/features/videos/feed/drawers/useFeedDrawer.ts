import { useState } from 'react';
import { ignoreNextTapHere } from '@/ui/press/ignoredTaps';

/** Which drawer of the feed is open. It closes when the video enters or leaves fullscreen. */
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
    /**
     * In fullscreen, the button stays above the panel that it opens. Without this, a double tap would close the panel
     * again.
     */
    toggleEpisodes() {
      setDrawer(open === 'episodes' ? null : { name: 'episodes', isFullscreen });
      ignoreNextTapHere();
    },
  };
}

export type FeedDrawer = ReturnType<typeof useFeedDrawer>;
