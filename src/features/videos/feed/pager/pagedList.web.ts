import { type RefObject, useEffect, useEffectEvent } from 'react';
import type { ScrollView, ScrollViewProps, View } from 'react-native';
import type { ListGestures } from './pagedList';
import { createWheelSteps, stepOfDrag } from './pageSteps';

/** A slide that has stood still for this long was cut short, or the browser does not say when a scroll is over. */
const STANDSTILL_MS = 700;

type List = RefObject<ScrollView | null>;
const nodeOf = (list: List) => list.current?.getScrollableNode() as HTMLElement | undefined;

/** While the list slides to a page by itself, what is left of a throw must not move it. */
const isSliding = (node: HTMLElement) => node.style.overflowY === 'hidden';
const release = (node: HTMLElement) => {
  node.style.overflowY = '';
};

/** How to stop looking after the page that a list was thrown to, and after the finger on it. */
const slides = new WeakMap<HTMLElement, () => void>();

// The browser lets a hard throw pass some pages by and a wheel end between two of them. So it only follows the finger,
// and the list slides on from there to the page that the hand has meant. That is known at once, and told at once.
export function useListGestures(
  list: List,
  { onDragStart, onSettle }: ListGestures,
  isEnabled: boolean,
): ScrollViewProps {
  const start = useEffectEvent(onDragStart);
  const settle = useEffectEvent(onSettle);
  const canMove = useEffectEvent(() => isEnabled);
  useEffect(() => {
    const node = nodeOf(list);
    if (!node) return;
    /** Where the list stands, or slides to. */
    let page = 0;
    let top = 0;
    let finger: { x: number; y: number; at: number; hasMoved: boolean } | null = null;
    let slide: ReturnType<typeof setTimeout> | undefined;

    const isAt = (place: number) => Math.abs(node.scrollTop - place) < 1;
    function rest() {
      clearTimeout(slide);
      slide = undefined;
      if (node) release(node);
    }
    const nearestPage = () => Math.round(node.scrollTop / (node.clientHeight || 1));
    // In fullscreen the list is higher than its pages.
    const isBetweenPages = () => canMove() && !isAt(nearestPage() * node.clientHeight);
    function onScrollEnd() {
      // What ends first is the finger's own scroll.
      if (node && isAt(top)) release(node);
      // A short drag may be told of after the finger has gone. Others than fingers scroll, too.
      else if (!finger && slide === undefined && isBetweenPages()) slideTo(nearestPage());
    }
    /**
     * On a busy machine the throw may cut the slide short, or go on after it: the list is looked at until it
     * is right.
     */
    const arrive = () => {
      if (!isAt(top) && (isSliding(node) || isBetweenPages())) {
        node.scrollTop = top;
        if (isAt(top)) return keepSliding();
      }
      rest();
    };
    function keepSliding() {
      clearTimeout(slide);
      slide = setTimeout(arrive, STANDSTILL_MS);
    }
    /** The page that the next gesture counts from. */
    const pageNow = () => (isSliding(node) ? page : nearestPage());

    function slideTo(target: number) {
      if (!node) return;
      const pageHeight = node.clientHeight || 1;
      page = Math.max(0, Math.min(Math.round(node.scrollHeight / pageHeight) - 1, target));
      top = page * pageHeight;
      settle(top);
      keepSliding();
      if (isAt(top)) return;
      node.style.overflowY = 'hidden';
      list.current?.scrollTo({ y: top, animated: true });
    }

    function onTouchStart({ target, touches: [touch], timeStamp }: TouchEvent) {
      if (!touch || finger || !canMove()) return;
      page = pageNow();
      rest();
      finger = { x: touch.clientX, y: touch.clientY, at: timeStamp, hasMoved: false };
      // What the finger has touched may be gone from the page by the time it lifts.
      target?.addEventListener('touchend', onTouchEnd as EventListener, { once: true });
      target?.addEventListener('touchcancel', onTouchEnd as EventListener, { once: true });
    }
    function onScroll() {
      if (slide !== undefined) keepSliding();
      if (!finger || finger.hasMoved) return;
      finger.hasMoved = true;
      start();
    }
    function onTouchEnd({ changedTouches: [touch], timeStamp }: TouchEvent) {
      if (!finger || !node) return;
      const { x, y, at, hasMoved } = finger;
      finger = null;
      const step =
        touch && canMove()
          ? stepOfDrag(touch.clientX - x, touch.clientY - y, timeStamp - at, node.clientHeight)
          : 0;
      if (step !== 0 && !hasMoved) start();
      if (step !== 0 || hasMoved) slideTo(page + step);
    }

    slides.set(node, () => {
      // It has not moved the list, and must not bring it back to where that was.
      finger = null;
      rest();
    });

    const stepOfWheel = createWheelSteps();
    function onWheel(event: WheelEvent) {
      if (event.ctrlKey || Math.abs(event.deltaX) > Math.abs(event.deltaY)) return;
      event.preventDefault();
      const step = stepOfWheel(event.deltaY, event.timeStamp);
      if (step === 0 || !canMove()) return;
      start();
      slideTo(pageNow() + step);
    }

    const listening = new AbortController();
    const options = { passive: true, signal: listening.signal };
    node.addEventListener('touchstart', onTouchStart, options);
    node.addEventListener('scroll', onScroll, options);
    node.addEventListener('scrollend', onScrollEnd, options);
    node.addEventListener('wheel', onWheel, { signal: listening.signal });
    return () => {
      listening.abort();
      rest();
    };
  }, [list]);
  return {};
}

/** The throw may carry the list past the page that it slides to. What is in view on the way means nothing. */
export function isOnItsWay(list: List): boolean {
  const node = nodeOf(list);
  return node !== undefined && isSliding(node);
}

/** The list is sent to another page than the one that it slides to. */
export function turnAway(list: List): void {
  const node = nodeOf(list);
  if (node) slides.get(node)?.();
}

const setInert = (isInert: boolean) => (page: View | null) => {
  if (page) Object.assign(page, { inert: isInert });
};
export const pageRefs = { inFront: setInert(false), aside: setInert(true) };

/** A browser lays out whenever it is asked to scroll. */
export function whenLaidOut(action: () => void): () => void {
  action();
  return () => {};
}

export function whenAtRest(list: List, action: () => void): () => void {
  let frame = 0;
  function look() {
    const node = nodeOf(list);
    if (node && isSliding(node)) frame = requestAnimationFrame(look);
    else action();
  }
  look();
  return () => cancelAnimationFrame(frame);
}
