import type { Feed } from '../useFeed';
import { EpisodeDrawer, type EpisodeDrawerProps } from './EpisodeDrawer';

interface FeedEpisodesProps extends Pick<EpisodeDrawerProps, 'visible' | 'onClose' | 'inline' | 'rotation'> {
  feed: Feed;
}

/** The episodes of the current playlist. */
export function FeedEpisodes({ feed, ...drawer }: FeedEpisodesProps) {
  const { activeIndex, order, pages, before, after, toggleOrder, selectItem } = feed;
  // The server's total includes older videos, which the app does not show.
  const isComplete = !before.hasMore && !after.hasMore && !pages.query.isPlaceholderData;
  return (
    <EpisodeDrawer
      {...drawer}
      items={pages.items}
      activeIndex={activeIndex}
      order={order}
      totalItems={isComplete ? pages.items.length : pages.totalItems}
      before={before}
      after={after}
      onToggleOrder={toggleOrder}
      onSelect={selectItem}
    />
  );
}
