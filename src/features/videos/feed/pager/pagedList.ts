import type { RefCallback, RefObject } from 'react';
import type { ScrollView, ScrollViewProps, View } from 'react-native';

/** What a finger does to the list. */
export interface ListGestures {
  onDragStart: () => void;
  /** The finger has let go, at this many points a millisecond up or down. */
  onDragEnd: (speed: number) => void;
  /** The list has come to rest. */
  onSettle: (offset: number) => void;
}

export function useListGestures(
  _list: RefObject<ScrollView | null>,
  { onDragStart, onDragEnd, onSettle }: ListGestures,
  _isEnabled: boolean,
): ScrollViewProps {
  return {
    pagingEnabled: true,
    onScrollBeginDrag: onDragStart,
    onScrollEndDrag: ({ nativeEvent }) => onDragEnd(Math.abs(nativeEvent.velocity?.y ?? 0)),
    onMomentumScrollEnd: ({ nativeEvent }) => onSettle(nativeEvent.contentOffset.y),
  };
}

/** Whether a browser takes the list to its page by itself. */
export const isOnItsWay = (_list: RefObject<ScrollView | null>): boolean => false;
export const turnAway = (_list: RefObject<ScrollView | null>): void => {};

/** Keeps a browser from focussing what is on the pages aside, for it would scroll there. */
export const pageRefs: Record<'inFront' | 'aside', RefCallback<View> | undefined> = {
  inFront: undefined,
  aside: undefined,
};

/**
 * Android scrolls before it lays out what was drawn at the same time, and a list that has just grown would stop at its
 * old end. The first of the two frames may have begun before the drawing was done.
 */
export function whenLaidOut(action: () => void): () => void {
  let frame = requestAnimationFrame(() => {
    frame = requestAnimationFrame(action);
  });
  return () => cancelAnimationFrame(frame);
}

/** A list that has come to rest may still be laid out. */
export const whenAtRest = (_list: RefObject<ScrollView | null>, action: () => void) => whenLaidOut(action);
