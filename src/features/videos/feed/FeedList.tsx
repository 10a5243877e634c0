import { type ReactNode, useState } from 'react';
import { useFlag } from '@/core/services';
import type { EngagementEventQueue } from '@/features/engagement/engagementEventQueue';
import { useSleepTimerDeadline } from '@/features/zen/sleepTimer';
import type { ArchiveItem } from '../player/archive';
import { type CaptionCue, type CaptionLanguage, nextCaptionLanguage } from '../player/captions';
import type { FullscreenReason } from '../player/stage/videoStageProps';
import { indexFromOffset } from '../player/stageGeometry';
import { WarmFeedItem } from './item/WarmFeedItem';
import { FeedPager } from './pager/FeedPager';
import { useActiveVideo } from './useActiveVideo';
import type { Feed } from './useFeed';
import type { FeedFullscreen } from './useFeedFullscreen';
import { useItemActions } from './useItemActions';
import { useLocalProgress } from './useLocalProgress';
import { createVideoProgressSyncPort } from './videoProgressSync';

/** A list that is let go slower than this stays where it is, in points a millisecond. */
const REST_SPEED = 0.01;
const NO_CUES: readonly CaptionCue[] = [];

interface FeedListProps {
  feed: Feed;
  fullscreen: FeedFullscreen;
  focused: boolean;
  events: EngagementEventQueue;
  isScrubbing: boolean;
  onScrubbingChange: (isScrubbing: boolean) => void;
  onFullscreenChange: (isActive: boolean, reason: FullscreenReason) => void;
  onToggleEpisodes: () => void;
  /** Lies over the fullscreen video while it is open. */
  overlay: ReactNode;
  isOverlayOpen: boolean;
  onCloseOverlay: () => void;
}

/** The videos of one playlist. The one in front plays, and those beside it are ready to. */
export function FeedList({
  feed,
  fullscreen,
  focused,
  events,
  isScrubbing,
  onScrubbingChange,
  onFullscreenChange,
  onToggleEpisodes,
  overlay,
  isOverlayOpen,
  onCloseOverlay,
}: FeedListProps) {
  const { activeIndex, activeItem, playlist } = feed;
  const { items } = feed.pages;
  const { size, isShown } = fullscreen;
  const [isMoving, setIsMoving] = useState(false);
  const [language, setLanguage] = useState<CaptionLanguage | null>('zh-Hans');

  const canPlay = focused && activeItem !== null && !isMoving && size.height > 0;
  const { memberPlayback, commentCount, cues } = useActiveVideo(activeItem, canPlay, language);
  const progress = useLocalProgress(createVideoProgressSyncPort(useFlag('video_progress_sync')));
  const actions = useItemActions(events, fullscreen.setIsSharing);
  const sleepEndsAt = useSleepTimerDeadline();

  function follow(page: number) {
    const item = items[page];
    if (item && fullscreen.letsFollow(item.id, size.height >= size.width)) feed.followListIndex(page);
  }

  function settle(offset: number) {
    setIsMoving(false);
    const page = indexFromOffset(offset, size.height, items.length);
    if (fullscreen.endDrag() && page !== null && page !== activeIndex) feed.followListIndex(page);
  }

  function stepPlaylist(delta: number) {
    onCloseOverlay();
    feed.goToPlaylistDelta(delta);
  }

  function renderPage(item: ArchiveItem, page: number) {
    if (!playlist) return null;
    const isActive = item === activeItem;
    const distance = Math.abs(page - activeIndex);
    const isReady = focused && activeItem !== null && (distance === 1 || (isMoving && distance === 0));
    return (
      <WarmFeedItem
        item={item}
        playlist={playlist}
        preferredProvider={feed.catalog.preferredProvider}
        width={size.width}
        height={isActive ? fullscreen.pageHeight : size.height}
        active={isActive && canPlay}
        autoplay={!feed.awaitsFirstPlay}
        onUserPlay={feed.onUserPlay}
        preload={isReady}
        preloadForContinuity={page === activeIndex + 1}
        resumeAtSec={progress.resumeFor(item.id)}
        getResumeAtSec={() => progress.getResumeAtSec(item.id)}
        onProgress={(...report) => progress.report(item.id, ...report)}
        onEnded={isActive ? feed.advanceOnEnd : undefined}
        onSkipPrevious={feed.stepPrevious}
        onSkipNext={feed.stepNext}
        onScrubbingChange={onScrubbingChange}
        cues={isActive ? cues : NO_CUES}
        captionLanguage={language}
        onCycleCaptions={() => setLanguage(nextCaptionLanguage(language))}
        nowPlayingSleepEndsAt={isActive ? sleepEndsAt : undefined}
        commentCount={isActive ? commentCount : null}
        foregroundMemberPlayback={memberPlayback}
        onRequestMemberLogin={() => actions.requestMemberLogin(item)}
        onOpenComments={() => actions.openComments(item)}
        onAskAi={actions.askAi && (() => actions.askAi?.(item))}
        onShare={() => actions.share(item)}
        onOpenEpisodes={onToggleEpisodes}
        onReadScript={() => actions.readScript(item)}
        onLike={() => actions.like(item)}
        fullscreenActive={isActive && isShown}
        fullscreenEntering={isActive && fullscreen.mode === 'entering'}
        fullscreenRotation={fullscreen.rotation}
        fullscreenPosition={{ index: page, total: items.length }}
        onFullscreenChange={onFullscreenChange}
        onFullscreenNext={feed.stepNext}
        onFullscreenPrevious={feed.stepPrevious}
        onFullscreenNextPlaylist={() => stepPlaylist(1)}
        onFullscreenPreviousPlaylist={() => stepPlaylist(-1)}
        onFullscreenBackRequest={() => {
          if (isOverlayOpen) onCloseOverlay();
          return isOverlayOpen;
        }}
        fullscreenOverlay={isActive && isShown ? overlay : undefined}
        fullscreenOverlayActive={isOverlayOpen}
      />
    );
  }

  return (
    <FeedPager
      key={playlist?.id}
      items={items}
      shownPage={activeIndex}
      jump={feed.jump}
      pageHeight={size.height}
      shownPageHeight={fullscreen.pageHeight}
      scrollEnabled={!isScrubbing && !fullscreen.isOpen}
      renderPage={renderPage}
      onPageInView={follow}
      onDragStart={() => {
        fullscreen.startDrag();
        setIsMoving(true);
      }}
      onDragEnd={(speed) => {
        if (speed < REST_SPEED) setIsMoving(false);
      }}
      onSettle={settle}
    />
  );
}
