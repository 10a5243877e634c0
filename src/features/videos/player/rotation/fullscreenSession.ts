import type { Drag } from './gravityRotation';

// How the feed enters and leaves fullscreen, and moves on while it is there.

/**
 * - `entering`: asked for and not yet shown.
 * - `portrait-override`: left by hand. The sensor does not enter again until the device was held upright.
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

/** Where an event leads. A mode that is not named stays as it is. */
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

/** The height of the active row: while fullscreen is open it also covers what the tab bar and the header leave. */
export const fullscreenSessionPage = ({
  page,
  container,
  sessionOpen,
}: {
  page: number;
  container: number;
  sessionOpen: boolean;
}): number => (sessionOpen ? Math.max(page, container) : page);

/** How much further a swipe goes along its axis than across it. */
const SWIPE_DOMINANCE = 1.5;
/** A long drag counts however slow it is, a fast one however short. */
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
 * Where a drag over the fullscreen video leads, as its viewer sees it: up and down to a video, sideways to a
 * series.
 */
export function classifyFullscreenNavigation(drag: Drag): FullscreenNavigation | null {
  const { dx, dy, vx } = drag;
  if (isSwipe(dx, dy, vx)) return dx < 0 ? 'next-playlist' : 'previous-playlist';
  return classifyFullscreenSwipe(drag);
}
