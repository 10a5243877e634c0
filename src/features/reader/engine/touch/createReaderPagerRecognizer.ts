import type { ReaderEdgeReservation } from './controls';
import {
  isReaderBusy,
  type ReaderInteractionFlags,
  type ReaderNavigationAction,
  type ReaderSwipeIntent,
  type ReaderTap,
  readerMarginTapIntent,
  readerNavigationAction,
  readerShouldShowVerticalHint,
  readerShouldYieldToSystemEdge,
  readerSwipeDistanceThreshold,
  readerSwipeIntent,
} from './gestures';

export interface ReaderPagerState extends ReaderInteractionFlags {
  viewportWidth: number;
  pageIndex: number;
  /** One more than there are, while another chapter follows. */
  pageCount: number;
  previousChapterAvailable: boolean;
  /** The reader lies over another screen. */
  inline: boolean;
  edgeReservation: ReaderEdgeReservation;
}

export interface ReaderPagerDecision {
  action: ReaderNavigationAction;
  /** Somebody scrolls, and should be told how pages are turned. */
  verticalHint: boolean;
}

/** The end of a pan, in points and points a second. */
export interface ReaderPanEnd {
  x: number;
  translationX: number;
  translationY: number;
  velocityX: number;
  velocityY: number;
}

export interface ReaderTouchSummary extends Omit<ReaderTap, 'x'> {
  startX: number;
}

const NOTHING: ReaderPagerDecision = { action: 'none', verticalHint: false };
const MS_PER_SECOND = 1000;
const READER_PAGER_ACTIVATION_MARGIN = 1.5;

export const readerPagerEnabled = (flags: ReaderInteractionFlags): boolean => !isReaderBusy(flags);

/** How far a finger goes to the side before the pan begins. */
export const readerPagerActivationOffset = (width: number): number =>
  Math.ceil(readerSwipeDistanceThreshold(width) * READER_PAGER_ACTIVATION_MARGIN);

const toPanEnd = ({ startX, dx, dy, durationMs }: ReaderTouchSummary): ReaderPanEnd => {
  const perSecond = MS_PER_SECOND / Math.max(1, durationMs);
  return {
    x: startX + dx,
    translationX: dx,
    translationY: dy,
    velocityX: dx * perSecond,
    velocityY: dy * perSecond,
  };
};

/**
 * Turns the end of a touch into at most one turn of the page. The end arrives twice, from the pan gesture and from the
 * touch itself, in either order: whichever comes first decides.
 */
export function createReaderPagerRecognizer(
  state: ReaderPagerState,
  apply: (decision: ReaderPagerDecision) => void = () => {},
) {
  let touchBegan = false;
  let isDecided = false;
  let isTaken = false;
  let hintShown = false;

  function decide({ x, translationX: dx, translationY: dy, velocityX, velocityY }: ReaderPanEnd) {
    const { edgeReservation: reservation } = state;
    const startX = x - dx;
    const intent = readerShouldYieldToSystemEdge({ ...state, reservation, startX, dx })
      ? 'none'
      : readerSwipeIntent({ ...state, dx, dy, vx: velocityX / MS_PER_SECOND, vy: velocityY / MS_PER_SECOND });
    const decision: ReaderPagerDecision = {
      action: readerNavigationAction({
        ...state,
        intent,
        startX,
        edgeCloseWidth: reservation.edgeCloseWidth,
      }),
      verticalHint: readerShouldShowVerticalHint({ ...state, dx, dy, alreadyShown: hintShown }),
    };
    hintShown ||= decision.verticalHint;
    apply(decision);
    return decision;
  }

  function end(pan: ReaderPanEnd): ReaderPagerDecision {
    if (isTaken || (touchBegan && isDecided)) return NOTHING;
    isDecided = true;
    return decide(pan);
  }

  return {
    /** Decisions are made for what is on the screen now. */
    sync(next: ReaderPagerState, nextApply: (decision: ReaderPagerDecision) => void): void {
      state = next;
      apply = nextApply;
    },
    beginTouch(): void {
      touchBegan = true;
      isDecided = false;
      isTaken = false;
    },
    /** Something on the page has taken the touch, or a second finger has come down: it turns no page any more. */
    giveUpTouch(): void {
      isTaken = true;
    },
    end,
    endFromTouch: (touch: ReaderTouchSummary): ReaderPagerDecision => end(toPanEnd(touch)),
    /** A touch that the system takes away may still have been a swipe. If not, its end may yet come. */
    cancelFromTouch(touch: ReaderTouchSummary): ReaderPagerDecision {
      if (isTaken || (touchBegan && isDecided)) return NOTHING;
      const decision = decide(toPanEnd(touch));
      isDecided = decision.action !== 'none' || decision.verticalHint;
      return decision;
    },
    tapFromTouch: (tap: ReaderTap): ReaderSwipeIntent =>
      isTaken ? 'none' : readerMarginTapIntent({ ...state, ...tap }),
  };
}

export type ReaderPagerRecognizer = ReturnType<typeof createReaderPagerRecognizer>;
