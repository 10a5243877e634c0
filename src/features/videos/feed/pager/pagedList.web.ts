import { type RefObject, useEffect, useEffectEvent } from 'react';
import { type ScrollView, type ScrollViewProps, StyleSheet, type View, type ViewStyle } from 'react-native';
import type { ListGestures } from './pagedList';

/** A scroll this soon after a finger or a wheel has moved is theirs, and not one that the app has made. */
const BY_HAND_MS = 100;
/** For browsers that do not say when a scroll is over. */
const REST_MS = 150;
/** So near to its end a page counts as there: the last few points take the browser as long as all the others. */
const NEARLY_THERE = 0.05;

// The browser has the finger to itself while it scrolls: the start of a drag shows in the first scroll that comes of it,
// and its end in the last one.
export function useListGestures(
  list: RefObject<ScrollView | null>,
  { onDragStart, onSettle }: ListGestures,
): ScrollViewProps {
  const start = useEffectEvent(onDragStart);
  const settle = useEffectEvent(onSettle);
  useEffect(() => {
    const node = list.current?.getScrollableNode() as HTMLElement | undefined;
    if (!node) return;
    let movedByHandAt = Number.NEGATIVE_INFINITY;
    let isHeld = false;
    let isMoving = false;
    let isUnderWay = false;
    let rest: ReturnType<typeof setTimeout> | undefined;

    function come() {
      if (!isMoving) return;
      isMoving = false;
      settle(node?.scrollTop ?? 0);
    }
    function onScroll({ timeStamp }: Event) {
      if (!isMoving && timeStamp - movedByHandAt < BY_HAND_MS) {
        isMoving = true;
        isUnderWay = false;
        start();
      }
      const pages = (node?.scrollTop ?? 0) / (node?.clientHeight || 1);
      if (Math.abs(pages - Math.round(pages)) > NEARLY_THERE) isUnderWay = true;
      else if (isUnderWay && !isHeld) come();
      if ('onscrollend' in window) return;
      clearTimeout(rest);
      rest = setTimeout(come, REST_MS);
    }
    function onTouchStart({ target }: Event) {
      isHeld = true;
      const letGo = () => {
        isHeld = false;
      };
      // What the finger has touched may be gone from the page by the time it lifts.
      target?.addEventListener('touchend', letGo, { once: true });
      target?.addEventListener('touchcancel', letGo, { once: true });
    }
    function onHand({ timeStamp }: Event) {
      movedByHandAt = timeStamp;
    }

    const listening = new AbortController();
    const options = { passive: true, signal: listening.signal };
    node.addEventListener('touchstart', onTouchStart, options);
    node.addEventListener('touchmove', onHand, options);
    node.addEventListener('wheel', onHand, options);
    node.addEventListener('scroll', onScroll, options);
    node.addEventListener('scrollend', come, options);
    return () => {
      listening.abort();
      clearTimeout(rest);
    };
  }, [list]);
  return { style: styles.list };
}

const styles = StyleSheet.create({
  list: { scrollSnapType: 'y mandatory' } as ViewStyle,
  page: { scrollSnapAlign: 'start', scrollSnapStop: 'always' } as ViewStyle,
});
export const pageStopStyle = styles.page;

const setInert = (isInert: boolean) => (page: View | null) => {
  if (page) Object.assign(page, { inert: isInert });
};
export const pageRefs = { inFront: setInert(false), aside: setInert(true) };

/** A browser lays out whenever it is asked to scroll. */
export function whenLaidOut(action: () => void): () => void {
  action();
  return () => {};
}
