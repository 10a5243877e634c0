import { useRef, useState } from 'react';
import { View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import { READER_LONG_PRESS_MS, READER_TOUCH_SLOP } from '../engine/touch/gestures';
import {
  ReaderRichInlineText,
  type ReaderRichInlineTextProps,
  type ReaderTextHandle,
} from './ReaderRichInlineText';

export interface SelectableTextProps extends Omit<ReaderRichInlineTextProps, 'ref'> {
  /** Whether the page's selection is in this text. When it no longer is, the highlight is removed. */
  isSelected?: boolean;
  /** Set only while another text of the page has a selection. */
  onTap?: () => void;
}

/**
 * Selectable text for pages that scroll: a long press selects a sentence. The paged reader handles touches itself, see
 * `usePageGestures`.
 */
export function SelectableText({ isSelected = false, onTap, ...text }: SelectableTextProps) {
  // Gesture callbacks run after rendering, which the React compiler cannot know.
  'use no memo';
  const handle = useRef<ReaderTextHandle>(null);
  const [last, setLast] = useState({ isSelected, epoch: 0 });
  if (last.isSelected !== isSelected) {
    setLast({ isSelected, epoch: isSelected ? last.epoch : last.epoch + 1 });
  }
  const longPress = Gesture.LongPress()
    .runOnJS(true)
    .minDuration(READER_LONG_PRESS_MS)
    .maxDistance(2 * READER_TOUCH_SLOP)
    .onStart(({ x, y, absoluteY }) => {
      if (handle.current?.selectAt(x, y)) text.onSelectionTouch?.(absoluteY);
    });
  const tap = Gesture.Tap()
    .runOnJS(true)
    .enabled(onTap !== undefined)
    .maxDuration(READER_LONG_PRESS_MS)
    .maxDistance(READER_TOUCH_SLOP)
    .onEnd((_event, isDone) => {
      if (isDone) onTap?.();
    });
  return (
    <GestureDetector gesture={Gesture.Exclusive(longPress, tap)} touchAction="pan-y">
      <View>
        <ReaderRichInlineText {...text} selectionEpoch={last.epoch} ref={handle} />
      </View>
    </GestureDetector>
  );
}
