import { type RefObject, useEffect, useEffectEvent } from 'react';
import { type ScrollView, type ScrollViewProps, StyleSheet, type View, type ViewStyle } from 'react-native';
import { pageInView } from './feedPages';
import type { ListGestures } from './pagedList';
import { createWheelSteps } from './wheelSteps';

/** A scroll this soon after a finger has moved is its doing, and not one that the app has made. */
const BY_HAND_MS = 100;
/** For browsers that do not say when a scroll is over. */
const REST_MS = 150;

// The browser has the finger to itself while it scrolls: the start of a drag shows in the first scroll that comes of it.
// A list that was let go counts as come to rest once it nears a page that is mostly in view: there it will stop, though
// the browser takes more than half a second for the rest of the way.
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
    let lastDistance = 0;
    let rest: ReturnType<typeof setTimeout> | undefined;

    function come() {
      if (!isMoving) return;
      isMoving = false;
      settle(node?.scrollTop ?? 0);
    }
    function onScroll({ timeStamp }: Event) {
      const isByHand = timeStamp - movedByHandAt < BY_HAND_MS;
      if (!isMoving && isByHand) {
        isMoving = true;
        start();
      }
      if (!isMoving) return;
      const pages = (node?.scrollTop ?? 0) / (node?.clientHeight || 1);
      const distance = Math.abs(pages - Math.round(pages));
      const isNearing = distance < lastDistance;
      lastDistance = distance;
      if (isNearing && !isHeld && !isByHand && pageInView(pages, 1, Infinity) !== null) come();
      if ('onscrollend' in window) return;
      clearTimeout(rest);
      rest = setTimeout(come, REST_MS);
    }
    function onTouchStart({ target }: Event) {
      isHeld = true;
      const letGo = () => {
        isHeld = false;
        movedByHandAt = Number.NEGATIVE_INFINITY;
      };
      // What the finger has touched may be gone from the page by the time it lifts.
      target?.addEventListener('touchend', letGo, { once: true });
      target?.addEventListener('touchcancel', letGo, { once: true });
    }
    function onHand({ timeStamp }: Event) {
      movedByHandAt = timeStamp;
    }

    // Left to the browser, a wheel moves the list by a part of a page, and the list springs back.
    const stepOf = createWheelSteps();
    let target = 0;
    function onWheel(event: WheelEvent) {
      if (!node || event.ctrlKey || Math.abs(event.deltaX) > Math.abs(event.deltaY)) return;
      event.preventDefault();
      const step = stepOf(event.deltaY, event.timeStamp);
      const pageHeight = node.clientHeight || 1;
      const last = Math.round(node.scrollHeight / pageHeight) - 1;
      const page = isMoving ? target : Math.round(node.scrollTop / pageHeight);
      const next = Math.max(0, Math.min(last, page + step));
      if (next === page || getComputedStyle(node).overflowY === 'hidden') return;
      target = next;
      if (!isMoving) start();
      isMoving = true;
      list.current?.scrollTo({ y: target * pageHeight, animated: true });
    }

    const listening = new AbortController();
    const options = { passive: true, signal: listening.signal };
    node.addEventListener('touchstart', onTouchStart, options);
    node.addEventListener('touchmove', onHand, options);
    node.addEventListener('wheel', onWheel, { signal: listening.signal });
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
