import { type ReactNode, useDeferredValue, useLayoutEffect, useRef, useState } from 'react';
import { type NativeScrollEvent, type NativeSyntheticEvent, ScrollView, View } from 'react-native';
import { assignRows, drawnPages, pageInView, type Rows } from './feedPages';
import { type ListGestures, pageRefs, pageStopStyle, useListGestures, whenLaidOut } from './pagedList';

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
  pageHeight,
  shownPageHeight,
  scrollEnabled,
  renderPage,
  onPageInView,
  ...gestures
}: FeedPagerProps<Item>) {
  const list = useRef<ScrollView>(null);
  const inView = useRef(shownPage);
  const { style, ...scrollProps } = useListGestures(list, gestures);
  const extraHeight = shownPageHeight - pageHeight;
  const contentHeight = items.length * pageHeight + extraHeight;
  const laidOutHeight = useRef(0);

  const lastJump = useRef(jump);
  // biome-ignore lint/correctness/useExhaustiveDependencies: where a finger has brought the list, it stays.
  useLayoutEffect(() => {
    const isNew = jump !== lastJump.current;
    lastJump.current = jump;
    // Pages of another height stand elsewhere.
    const page = isNew ? jump.page : shownPage;
    const scrollTo = (target: number, animated: boolean) =>
      list.current?.scrollTo({ y: target * pageHeight, animated });
    const isAnimated = isNew && jump.animated === true;
    // On a longer way there would be nothing to see.
    if (isAnimated && inView.current > page + 1) scrollTo(page + 1, false);
    inView.current = page;
    const isLaidOut = (page + 1) * pageHeight <= laidOutHeight.current;
    if (!isLaidOut) return whenLaidOut(() => scrollTo(page, isAnimated));
    scrollTo(page, isAnimated);
  }, [jump, pageHeight]);
  useLayoutEffect(
    () =>
      whenLaidOut(() => {
        laidOutHeight.current = contentHeight;
      }),
    [contentHeight],
  );

  const onScroll = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    const page = pageInView(nativeEvent.contentOffset.y, pageHeight, items.length);
    if (!scrollEnabled || page === null || page === inView.current) return;
    inView.current = page;
    onPageInView(page);
  };

  // The page that is looked at comes first, and those around it when there is time.
  const centre = useDeferredValue(shownPage, Number.NEGATIVE_INFINITY);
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
      style={[{ flex: 1 }, style]}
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
              style={[
                {
                  position: 'absolute',
                  top: page * pageHeight + (page > shownPage ? extraHeight : 0),
                  left: 0,
                  right: 0,
                  height: isShown ? shownPageHeight : pageHeight,
                },
                pageStopStyle,
              ]}
            >
              {renderPage(item, page)}
            </View>
          );
        })}
      </View>
    </ScrollView>
  );
}
