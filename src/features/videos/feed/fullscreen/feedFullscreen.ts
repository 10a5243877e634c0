import { createStore } from 'zustand/vanilla';
import {
  type FullscreenFeedSession,
  type FullscreenSessionEvent,
  initialFullscreenFeedSession,
  reduceFullscreenFeedSession,
} from '../../player/rotation/fullscreenSession';
import { type ContentRotation, DEFAULT_CONTENT_ROTATION } from '../../player/rotation/gravityRotation';
import { decideRotationAnchorRelease, type RotationAnchor } from './rotationAnchor';

/** How long the anchor is kept at most after fullscreen has closed. */
export const ROTATION_ANCHOR_EXIT_TIMEOUT_MS = 1200;

/** "explicit": with a button or the back key. "orientation": by rotating the phone. */
type Source = 'explicit' | 'orientation';

export interface FeedFullscreenView extends FullscreenFeedSession {
  /** Keeps its value while fullscreen is closed. */
  rotation: ContentRotation;
}

export const isFullscreenOpen = ({ mode }: FullscreenFeedSession): boolean =>
  mode === 'entering' || mode === 'fullscreen';

/**
 * The fullscreen state of the feed. While fullscreen opens or closes, the list changes its layout and may show another
 * video for a moment. The anchor is the video that stays active meanwhile. `activeItemId` returns the ID of the active
 * video.
 */
export function createFeedFullscreen(activeItemId: () => number | undefined) {
  const view = createStore<FeedFullscreenView>()(() => ({
    ...initialFullscreenFeedSession,
    rotation: DEFAULT_CONTENT_ROTATION,
  }));
  let anchor: RotationAnchor | null = null;
  let exitTimer: ReturnType<typeof setTimeout> | undefined;
  let isDragged = false;

  const send = (event: FullscreenSessionEvent) =>
    view.setState((session) => reduceFullscreenFeedSession(session, event));

  function setAnchor(next: RotationAnchor | null) {
    clearTimeout(exitTimer);
    anchor = next;
    if (next?.phase === 'exiting') {
      exitTimer = setTimeout(() => setAnchor(null), ROTATION_ANCHOR_EXIT_TIMEOUT_MS);
    }
  }

  /** Returns false if there is no video to show. */
  function enterFeedFullscreen(source: Source): boolean {
    const itemId = activeItemId();
    if (itemId === undefined) return false;
    isDragged = false;
    setAnchor({ itemId, phase: 'entering', reanchored: false });
    send({ type: source === 'orientation' ? 'physical-landscape' : 'explicit-enter' });
    return true;
  }

  function exitFeedFullscreen(source: Source) {
    isDragged = false;
    const itemId = activeItemId() ?? anchor?.itemId;
    if (itemId !== undefined) setAnchor({ itemId, phase: 'exiting', reanchored: false });
    send({ type: source === 'orientation' ? 'physical-portrait' : 'explicit-exit' });
  }

  return {
    view,
    enterFeedFullscreen,
    exitFeedFullscreen,

    /** Called when the phone is rotated. */
    sensor: {
      onEnter(rotation: ContentRotation): void {
        view.setState({ rotation });
        enterFeedFullscreen('orientation');
      },
      onRotate: (rotation: ContentRotation): void => view.setState({ rotation }),
      onExit: (): void => exitFeedFullscreen('orientation'),
      /** Fullscreen is already closed, so the list needs no anchor. */
      onPortrait: (): void => send({ type: 'physical-portrait' }),
    },

    /** Called whenever it changes whether fullscreen can be open. */
    allow(isPossible: boolean, isAppActive: boolean): void {
      if (!isPossible) {
        setAnchor(null);
        send({ type: isAppActive ? 'route-blur' : 'app-blur' });
      } else if (isFullscreenOpen(view.getState())) {
        if (anchor) anchor.phase = 'fullscreen';
        send({ type: 'landscape-ready' });
      }
    },

    startDrag(): void {
      isDragged = true;
    },

    /** The list has stopped. Returns whether the user had dragged it. */
    endDrag(): boolean {
      const wasDragged = isDragged;
      isDragged = false;
      return wasDragged;
    },

    /** Another video has become active. */
    moveAnchor(itemId: number): void {
      if (anchor) anchor.itemId = itemId;
    },

    /** Called when fullscreen has closed, the list has its normal size again, and was scrolled back to this video. */
    reanchor(itemId: number): void {
      if (anchor?.itemId === itemId) anchor.reanchored = true;
      else setAnchor(null);
    },

    /**
     * Returns whether the video that the list reports as visible may become active. It may not if only a change of the
     * layout has brought it into view.
     */
    mayFollow(itemId: number, portrait: boolean): boolean {
      if (!anchor) return true;
      const anchorVisible = itemId === anchor.itemId;
      const { phase, reanchored } = anchor;
      const decision = decideRotationAnchorRelease({
        phase,
        reanchored,
        anchorVisible,
        otherVisible: !anchorVisible,
        portrait,
        userGesture: isDragged,
      });
      if (decision !== 'hold') setAnchor(null);
      return decision === 'release-and-follow';
    },

    stop: () => setAnchor(null),
  };
}

export interface FeedPageSize {
  /** Distance from the top of the window. */
  top: number;
  width: number;
  height: number;
  /** The current height of the list. The page of the fullscreen video fills it. */
  containerHeight: number;
}

/** While fullscreen is open, the other pages keep their size. They have it again afterwards. */
export const measureFeedPage = (
  current: FeedPageSize,
  { y: top, width, height }: { y: number; width: number; height: number },
  isOpen: boolean,
): FeedPageSize =>
  isOpen ? { ...current, containerHeight: height } : { top, width, height, containerHeight: height };

/** Announced by screen readers when fullscreen shows another video. */
export const fullscreenAnnouncement = (title: string, index: number, total: number): string =>
  `正在播放${title}，第 ${index + 1} / ${total} 条`;
