import { type ReactNode, useDeferredValue, useLayoutEffect, useRef, useState } from 'react';
import { type NativeScrollEvent, type NativeSyntheticEvent, ScrollView, View } from 'react-native';
import { assignRows, drawnPages, moveColumn, pageInView, type Rows } from './feedPages';
import {
  isOnItsWay,
  type ListGestures,
  pageRefs,
  turnAway,
  useListGestures,
  whenAtRest,
  whenLaidOut,
} from './pagedList';

/** The list says where it is ten times a second at most: the script thread has next to nothing to do with it. */
const REPORT_EVERY_MS = 100;

/** A page to go to. Each new record is a new jump. */
export interface PageJump {
  page: number;
  animated?: boolean;
}

interface FeedPagerProps<Item> extends ListGestures {
  items: readonly Item[];
  shownPage: number;
  jump: PageJump;
  /** Whether a finger moves the list, or has just thrown it. */
  isMoving: boolean;
  /** Whether the shown page stays in sight when others come and go above it. */
  isHeld: boolean;
  pageHeight: number;
  /** The shown page may be higher than the others. The list must not scroll then. */
  shownPageHeight: number;
  scrollEnabled: boolean;
  renderPage: (item: Item, page: number) => ReactNode;
  /** A finger has brought another page mostly into view. */
  onPageInView: (page: number) => void;
}

/** A column of pages as high as the screen that stops at each of them. Few rows draw them all. */
export function FeedPager<Item extends { id: number }>({
  items,
  shownPage,
  jump,
  isMoving,
  isHeld,
  pageHeight,
  shownPageHeight,
  scrollEnabled,
  renderPage,
  onPageInView,
  onSettle,
  ...gestures
}: FeedPagerProps<Item>) {
  const list = useRef<ScrollView>(null);
  const shownId = items[shownPage]?.id;
  const inView = useRef(shownId);

  // Pages that come or go above the shown one leave it where it is: the column moves up or down behind the list. Once
  // the list rests, column and list are moved back together.
  const [held, setHeld] = useState({ jump, column: { shownId, shownPage, shift: 0 }, returns: 0 });
  const column = moveColumn(held.column, items, shownPage, isHeld && jump === held.jump);
  if (column !== held.column || jump !== held.jump) setHeld({ ...held, jump, column });
  const { shift } = column;

  const scrollProps = useListGestures(
    list,
    { ...gestures, onSettle: (offset) => onSettle(offset + shift * pageHeight) },
    scrollEnabled,
  );
  const extraHeight = shownPageHeight - pageHeight;
  // A list at rest has room for the column's return before that comes.
  const room = items.length - (isMoving ? shift : Math.min(shift, 0));
  const contentHeight = room * pageHeight + extraHeight;
  const laidOutHeight = useRef(0);

  const lastJump = useRef(jump);
  // biome-ignore lint/correctness/useExhaustiveDependencies: where a finger has brought the list, it stays.
  useLayoutEffect(() => {
    const isNew = jump !== lastJump.current;
    lastJump.current = jump;
    // Pages of another height stand elsewhere.
    const page = isNew ? jump.page : shownPage;
    const place = page - shift;
    const scrollTo = (target: number, animated: boolean) => {
      turnAway(list);
      list.current?.scrollTo({ y: target * pageHeight, animated });
    };
    const isAnimated = isNew && jump.animated === true;
    // On a longer way there would be nothing to see.
    if (isAnimated && items.findIndex(({ id }) => id === inView.current) > page + 1)
      scrollTo(place + 1, false);
    inView.current = items[page]?.id;
    const isLaidOut = (place + 1) * pageHeight <= laidOutHeight.current;
    if (!isLaidOut) return whenLaidOut(() => scrollTo(place, isAnimated));
    scrollTo(place, isAnimated);
  }, [jump, pageHeight, held.returns]);
  useLayoutEffect(
    () =>
      whenLaidOut(() => {
        laidOutHeight.current = contentHeight;
      }),
    [contentHeight],
  );
  useLayoutEffect(() => {
    if (shift === 0 || isMoving) return;
    return whenAtRest(list, () =>
      setHeld((now) => ({ ...now, column: { ...now.column, shift: 0 }, returns: now.returns + 1 })),
    );
  }, [shift, isMoving]);

  const onScroll = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    const page = pageInView(nativeEvent.contentOffset.y + shift * pageHeight, pageHeight, items.length);
    const id = page === null ? undefined : items[page]?.id;
    if (!scrollEnabled || page === null || id === inView.current || isOnItsWay(list)) return;
    inView.current = id;
    onPageInView(page);
  };

  // The page that is looked at comes first, and those around it when there is time.
  const centreId = useDeferredValue(shownId, undefined);
  const centre = centreId === shownId ? shownPage : items.findIndex(({ id }) => id === centreId);
  const drawn = drawnPages(items, shownPage, centre);
  const [rows, setRows] = useState<Rows>([]);
  const nextRows = assignRows(
    rows,
    drawn.map(({ id }) => id),
  );
  if (nextRows !== rows) setRows(nextRows);

  return (
    <ScrollView
      testID="video-feed-list"
      ref={list}
      {...scrollProps}
      style={{ flex: 1 }}
      scrollEnabled={scrollEnabled}
      showsVerticalScrollIndicator={false}
      scrollsToTop={false}
      scrollEventThrottle={REPORT_EVERY_MS}
      onScroll={onScroll}
    >
      <View style={{ height: contentHeight }}>
        {nextRows.map((key, row) => {
          const item = drawn.find(({ id }) => id === key);
          if (!item) return null;
          const page = items.indexOf(item);
          const isShown = page === shownPage;
          return (
            <View
              // biome-ignore lint/suspicious/noArrayIndexKey: a row is its place, and what it draws changes
              key={row}
              ref={isShown ? pageRefs.inFront : pageRefs.aside}
              aria-hidden={!isShown}
              style={{
                position: 'absolute',
                top: (page - shift) * pageHeight + (page > shownPage ? extraHeight : 0),
                left: 0,
                right: 0,
                height: isShown ? shownPageHeight : pageHeight,
              }}
            >
              {renderPage(item, page)}
            </View>
          );
        })}
      </View>
    </ScrollView>
  );
}
