import { type RefObject, useRef, useState } from 'react';
import { Gesture } from 'react-native-gesture-handler';
import { READER_LONG_PRESS_MS, READER_TOUCH_SLOP } from '../engine/touch/gestures';
import {
  createReaderPagerRecognizer,
  type ReaderPagerDecision,
  type ReaderPagerState,
  readerPagerActivationOffset,
  readerPagerEnabled,
} from '../engine/touch/readerPager';
import type { ReaderPageHandle } from './ReaderPageView';

interface PageGesturesOptions extends ReaderPagerState {
  page: RefObject<ReaderPageHandle | null>;
  onDecision: (decision: ReaderPagerDecision) => void;
  onDismissSelection: () => void;
  /** Called with the y position of a long press in the window. */
  onLongPress: (windowY: number) => void;
}

/**
 * Handles touches with one finger: a swipe or a tap near the side turns the page, and a long press selects a sentence.
 * While text is selected, pages do not turn, and a tap ends the selection.
 */
export function usePageGestures({
  page,
  onDecision,
  onDismissSelection,
  onLongPress,
  ...state
}: PageGesturesOptions) {
  // Gesture callbacks run after rendering, which the React compiler cannot know.
  'use no memo';
  const [recognizer] = useState(() => createReaderPagerRecognizer());
  const isHandledByPage = (x: number, y: number) => !page.current?.ownsTouchAt(x, y);
  const offset = readerPagerActivationOffset(state.viewportWidth);
  const canTurn = readerPagerEnabled(state);
  const startOfPan = useRef({ x: 0, y: 0, left: 0, right: 0 });

  const swipe = Gesture.Pan()
    .runOnJS(true)
    .enabled(canTurn)
    .maxPointers(1)
    .activeOffsetX([-offset, offset])
    .onBegin(({ x, y }) => {
      startOfPan.current = { x, y, left: 0, right: 0, ...page.current?.overflowAt(x, y) };
    })
    // Vertical drags end here too, and may need the hint on how to turn pages. They report no translation, so it is
    // calculated.
    .onFinalize((pan) => {
      // A gesture with two fingers is no swipe.
      if (pan.numberOfPointers > 1) return;
      const { x, y, left, right } = startOfPan.current;
      const [dx, dy] = [pan.x - x, pan.y - y];
      // A swipe over an image turns the page too, and so does one over a table that cannot scroll further.
      const isSwipe = Math.abs(dx) > Math.abs(dy) && (dx < 0 ? right : left) <= 1;
      if (!isSwipe && !isHandledByPage(x, y)) return;
      onDecision(recognizer.end({ ...pan, translationX: dx, translationY: dy }, state));
    });
  const tap = Gesture.Tap()
    .runOnJS(true)
    .enabled(canTurn || state.selectionActive)
    .maxDuration(READER_LONG_PRESS_MS)
    .maxDistance(READER_TOUCH_SLOP)
    .onEnd(({ x, y }, isDone) => {
      if (!isDone) return;
      if (state.selectionActive) onDismissSelection();
      else if (isHandledByPage(x, y)) onDecision(recognizer.tap(x, state));
    });
  const longPress = Gesture.LongPress()
    .runOnJS(true)
    .enabled(!state.selectionActive && !state.pinchActive)
    .numberOfPointers(1)
    .minDuration(READER_LONG_PRESS_MS)
    .maxDistance(2 * READER_TOUCH_SLOP)
    .onStart(({ x, y, absoluteY }) => {
      onLongPress(absoluteY);
      page.current?.longPressAt(x, y);
    });
  return Gesture.Simultaneous(swipe, Gesture.Exclusive(longPress, tap));
}
