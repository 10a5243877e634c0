import type { Feed } from '../useFeed';
import { EpisodeDrawer, type EpisodeDrawerProps } from './EpisodeDrawer';

interface FeedEpisodesProps extends Pick<EpisodeDrawerProps, 'visible' | 'onClose' | 'inline' | 'rotation'> {
  feed: Feed;
}

/** The episodes of the current playlist. */
export function FeedEpisodes({ feed, ...drawer }: FeedEpisodesProps) {
  const { activeIndex, order, pages, before, after, toggleOrder, selectItem } = feed;
  return (
    <EpisodeDrawer
      {...drawer}
      items={pages.items}
      activeIndex={activeIndex}
      order={order}
      totalItems={pages.totalItems}
      before={before}
      after={after}
      onToggleOrder={toggleOrder}
      onSelect={selectItem}
    />
  );
}
