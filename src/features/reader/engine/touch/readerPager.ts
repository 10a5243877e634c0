import type { ReaderEdgeReservation } from './controls';
import {
  isReaderBusy,
  type ReaderInteractionFlags,
  type ReaderNavigationAction,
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
  /** Counts one more if another chapter follows. */
  pageCount: number;
  previousChapterAvailable: boolean;
  /** The reader is shown over another screen. */
  inline: boolean;
  edgeReservation: ReaderEdgeReservation;
}

export interface ReaderPagerDecision {
  action: ReaderNavigationAction;
  /** The user tries to scroll and should see the hint on how to turn pages. */
  verticalHint: boolean;
}

/** The end of a pan gesture, in points and points per second. */
export interface ReaderPanEnd {
  x: number;
  translationX: number;
  translationY: number;
  velocityX: number;
  velocityY: number;
}

const MS_PER_SECOND = 1000;
const READER_PAGER_ACTIVATION_MARGIN = 1.5;

export const readerPagerEnabled = (flags: ReaderInteractionFlags): boolean => !isReaderBusy(flags);

/** How far a finger has to move to the side before the pan gesture starts. */
export const readerPagerActivationOffset = (width: number): number =>
  Math.ceil(readerSwipeDistanceThreshold(width) * READER_PAGER_ACTIVATION_MARGIN);

/** Decides whether a finished touch turns the page. The hint on how to turn pages is requested only once. */
export function createReaderPagerRecognizer() {
  let hintShown = false;
  return {
    end(
      { x, translationX: dx, translationY: dy, velocityX, velocityY }: ReaderPanEnd,
      state: ReaderPagerState,
    ): ReaderPagerDecision {
      const { edgeReservation: reservation } = state;
      const startX = x - dx;
      const intent = readerShouldYieldToSystemEdge({ ...state, reservation, startX, dx })
        ? 'none'
        : readerSwipeIntent({
            ...state,
            dx,
            dy,
            vx: velocityX / MS_PER_SECOND,
            vy: velocityY / MS_PER_SECOND,
          });
      const action = readerNavigationAction({
        ...state,
        intent,
        startX,
        edgeCloseWidth: reservation.edgeCloseWidth,
      });
      const verticalHint = readerShouldShowVerticalHint({ ...state, dx, dy, alreadyShown: hintShown });
      hintShown ||= verticalHint;
      return { action, verticalHint };
    },

    tap(x: number, state: ReaderPagerState): ReaderPagerDecision {
      const intent = readerMarginTapIntent({ ...state, x });
      return {
        action: readerNavigationAction({ ...state, intent, startX: x, edgeCloseWidth: 0 }),
        verticalHint: false,
      };
    },
  };
}
