import type { ReactNode, RefObject } from 'react';
import { View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import { READER_LONG_PRESS_MS, READER_TOUCH_SLOP } from '../engine/touch/gestures';
import type { ReaderTextHandle } from './ReaderRichInlineText';

/** Lets a finger that rests on a text select the sentence under it. The paged reader listens for itself. */
export function HoldToSelect({
  text,
  children,
}: {
  text: RefObject<ReaderTextHandle | null>;
  children: ReactNode;
}) {
  const hold = Gesture.LongPress()
    .runOnJS(true)
    .minDuration(READER_LONG_PRESS_MS)
    .maxDistance(2 * READER_TOUCH_SLOP)
    .onStart(({ x, y }) => {
      text.current?.selectAt(x, y);
    });
  return (
    <GestureDetector gesture={hold}>
      <View>{children}</View>
    </GestureDetector>
  );
}
