import type { Drag } from './gravityRotation';

// How the feed enters and leaves fullscreen, and where swipes lead in fullscreen.

/**
 * - `entering`: requested, but not shown yet.
 * - `portrait-override`: closed with a button. The sensor does not open fullscreen again until the phone was held in
 *   portrait.
 */
export type FullscreenMode = 'inline' | 'entering' | 'fullscreen' | 'portrait-override';

export interface FullscreenFeedSession {
  mode: FullscreenMode;
}

export const initialFullscreenFeedSession: FullscreenFeedSession = { mode: 'inline' };

export type FullscreenSessionEvent =
  | {
      type:
        | 'physical-landscape'
        | 'physical-portrait'
        | 'explicit-enter'
        | 'explicit-exit'
        | 'landscape-ready'
        | 'route-blur'
        | 'app-blur';
    }
  | { type: 'active-item-changed'; itemId: string };

const CLOSED = { entering: 'inline', fullscreen: 'inline' } as const;

/** The next mode for each event. A mode that is missing here does not change. */
const TRANSITIONS: Record<FullscreenSessionEvent['type'], Partial<Record<FullscreenMode, FullscreenMode>>> = {
  'physical-landscape': { inline: 'entering' },
  'explicit-enter': { inline: 'entering', 'portrait-override': 'entering' },
  'landscape-ready': { entering: 'fullscreen' },
  'explicit-exit': { entering: 'portrait-override', fullscreen: 'portrait-override' },
  'active-item-changed': {},
  'physical-portrait': { ...CLOSED, 'portrait-override': 'inline' },
  'route-blur': CLOSED,
  'app-blur': CLOSED,
};

export function reduceFullscreenFeedSession(
  session: FullscreenFeedSession,
  event: FullscreenSessionEvent,
): FullscreenFeedSession {
  const mode = TRANSITIONS[event.type][session.mode];
  return mode ? { mode } : session;
}

/** The height of the active page. In fullscreen, it also covers the space of the header and the tab bar. */
export const fullscreenSessionPage = ({
  page,
  container,
  sessionOpen,
}: {
  page: number;
  container: number;
  sessionOpen: boolean;
}): number => (sessionOpen ? Math.max(page, container) : page);

/** How many times longer a swipe has to be along its direction than across it. */
const SWIPE_DOMINANCE = 1.5;
/** A swipe needs this distance, in points, or this speed, in points per millisecond. */
const SWIPE_DISTANCE = 48;
const SWIPE_SPEED = 0.45;

const isSwipe = (along: number, across: number, speed: number) =>
  Math.abs(along) > SWIPE_DOMINANCE * Math.abs(across) &&
  (Math.abs(along) >= SWIPE_DISTANCE || Math.abs(speed) >= SWIPE_SPEED);

export function classifyFullscreenSwipe({ dx, dy, vy }: Drag): 'next' | 'previous' | null {
  if (!isSwipe(dy, dx, vy)) return null;
  return dy < 0 ? 'next' : 'previous';
}

export type FullscreenNavigation = 'next' | 'previous' | 'next-playlist' | 'previous-playlist';

/**
 * Where a drag on the fullscreen video leads, as the user sees it: up or down to another video, sideways to another
 * playlist.
 */
export function classifyFullscreenNavigation(drag: Drag): FullscreenNavigation | null {
  const { dx, dy, vx } = drag;
  if (isSwipe(dx, dy, vx)) return dx < 0 ? 'next-playlist' : 'previous-playlist';
  return classifyFullscreenSwipe(drag);
}
