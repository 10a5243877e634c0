import { FlashList, type FlashListProps, type FlashListRef } from '@shopify/flash-list';
import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from 'react';
import { View } from 'react-native';
import { recordPress } from '@/core/lastPress';
import { useBottomInset } from '@/ui/hooks';
import { spacing } from '@/ui/theme';
import type { StateAction } from './EmptyState';
import { ListCell } from './ListCell';
import { ListEnd } from './ListEnd';
import { QueryStatus, type StateTexts } from './QueryStatus';
import { RefreshNotice } from './RefreshNotice';
import { SearchAnnouncement } from './SearchAnnouncement';
import { getScrollPosition, saveScrollPosition } from './scrollPositions';
import { listEnd, type ServerPages, type ServerQuery, viewOf } from './serverQuery';
import { useLoadAhead } from './useLoadAhead';
import { useRefetchVisibleRows } from './useRefetchVisibleRows';
import { useRefetchWhenVisible } from './useRefetchWhenVisible';

/** In points. This close to the top, a new first row is shown instead of being kept out of view. */
const AT_TOP = 8;

export interface ServerListHandle {
  /** Without an animation, rows that are added right afterwards cannot stop it. */
  scrollToTop(options?: { animated: boolean }): void;
  /** Scrolls the row with this key to the top of the list, if it is loaded. */
  scrollToRow(key: string): void;
}

type ListProps<Item> = Pick<
  FlashListProps<Item>,
  | 'renderItem'
  | 'getItemType'
  | 'numColumns'
  | 'extraData'
  | 'drawDistance'
  | 'testID'
  | 'keyboardDismissMode'
  | 'ListHeaderComponent'
  | 'ItemSeparatorComponent'
  | 'onViewableItemsChanged'
  | 'viewabilityConfig'
>;

interface ServerListProps<Item> extends StateTexts, ListProps<Item> {
  ref?: Ref<ServerListHandle>;
  query: ServerQuery & Partial<ServerPages>;
  /** All loaded rows. */
  items: readonly Item[];
  keyExtractor: (item: Item) => string;
  /** What the user searches the list for. Screen readers then announce that there are results. */
  search?: string;
  /** The list stores its scroll position under this name, until the app is closed. */
  name?: string;
  /** Shown below the last row when there are no more pages. */
  endLabel?: string;
  endAction?: StateAction;
  /** The space between rows. */
  gap?: number;
  /** How many screen heights before the end the next page is requested. */
  ahead?: number;
}

/**
 * The body of a screen that lists records of the server. Rows are recycled: a component with its own state inside of a
 * row needs the record's ID as its `key`.
 */
export function ServerList<Item>({
  ref,
  query,
  items,
  keyExtractor,
  search,
  name,
  endLabel,
  endAction,
  gap = 0,
  ahead = 0.6,
  loading,
  offline,
  failed,
  empty,
  ...list
}: ServerListProps<Item>) {
  const inset = useBottomInset();
  const rows = useRef<FlashListRef<Item>>(null);
  /** The list is scrolling by itself, to a stored position or to a row. A touch ends this. */
  const isAutoScrolling = useRef(false);
  const [isAtTop, setIsAtTop] = useState(true);
  const [isRefreshing, setIsRefreshing] = useState(false);
  const isReady = viewOf(query, items.length === 0) === 'ready';
  // A new array with the same rows would stop the list while it scrolls.
  const [shownItems, setShownItems] = useState(items);
  const isSame =
    shownItems.length === items.length && shownItems.every((item, index) => item === items[index]);
  if (!isSame) setShownItems(items);

  const newest = useRef(items);
  useEffect(() => {
    newest.current = items;
  });
  async function bringToTop(key: string) {
    const index = newest.current.findIndex((item) => keyExtractor(item) === key);
    const top = rows.current?.getLayout(index)?.y;
    if (!rows.current || top === undefined) return;
    const distance = rows.current.getFirstItemOffset() + top - rows.current.getAbsoluteLastScrollOffset();
    if (Math.abs(distance) > AT_TOP) await rows.current.scrollToIndex({ index, animated: true });
  }
  useImperativeHandle(ref, () => ({
    scrollToTop({ animated } = { animated: true }) {
      isAutoScrolling.current = false;
      rows.current?.scrollToOffset({ offset: 0, animated });
    },
    async scrollToRow(key) {
      isAutoScrolling.current = true;
      await bringToTop(key);
      // During an animated scroll, the list ignores that rows above or its own height have changed. So the row may have
      // ended up elsewhere: scroll to it once more.
      if (isAutoScrolling.current) await bringToTop(key);
    },
  }));

  const restorePosition = useEffectEvent(async () => {
    const position = name === undefined ? undefined : getScrollPosition(name);
    if (!position) return;
    const index = items.findIndex((item) => keyExtractor(item) === position.rowKey);
    if (index < 0) return;
    isAutoScrolling.current = true;
    await rows.current?.scrollToIndex({ index, viewOffset: position.offset, animated: false });
    if (!isAutoScrolling.current) return;
    // The list scrolls no further than to the last row, although there may be content below it.
    const top = rows.current?.getLayout(index)?.y;
    if (!rows.current || top === undefined) return;
    const offset = rows.current.getFirstItemOffset() + top + position.offset;
    rows.current.scrollToOffset({ offset, animated: false });
  });
  useEffect(() => {
    if (isReady) void restorePosition();
  }, [isReady]);

  function savePosition(offset: number) {
    if (name === undefined || !rows.current) return;
    const index = rows.current.getFirstVisibleIndex();
    const item = items[index];
    const top = rows.current.getLayout(index)?.y;
    if (offset <= AT_TOP || !item || top === undefined) saveScrollPosition(name, null);
    else {
      const within = offset - rows.current.getFirstItemOffset() - top;
      saveScrollPosition(name, { rowKey: keyExtractor(item), offset: within });
    }
  }

  const onNearEnd = useLoadAhead(query, items.length);
  useRefetchWhenVisible(query);
  const onScrolled = useRefetchVisibleRows(rows, query, isReady ? items : NO_ROWS, keyExtractor);

  async function pull() {
    recordPress();
    setIsRefreshing(true);
    await query.refetch();
    setIsRefreshing(false);
  }

  return (
    <View style={{ flex: 1 }}>
      <FlashList
        {...list}
        ref={rows}
        CellRendererComponent={ListCell}
        overrideProps={FIRST_ROWS}
        data={isReady ? (isSame ? shownItems : items) : NO_ROWS}
        keyExtractor={keyExtractor}
        ItemSeparatorComponent={
          list.ItemSeparatorComponent ?? (gap > 0 ? () => <View style={{ height: gap }} /> : undefined)
        }
        // A press on a row counts even while the keyboard is open.
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={{ flexGrow: 1, paddingBottom: isReady ? inset + spacing[6] : 0 }}
        maintainVisibleContentPosition={{ disabled: isAtTop }}
        scrollEventThrottle={64}
        onTouchStart={() => {
          isAutoScrolling.current = false;
        }}
        onScroll={({ nativeEvent }) => {
          const { y } = nativeEvent.contentOffset;
          setIsAtTop(y <= AT_TOP);
          savePosition(y);
          onScrolled();
        }}
        onEndReached={onNearEnd}
        onEndReachedThreshold={ahead}
        onRefresh={pull}
        // Without a network, the refetch continues later, and the notice says so.
        refreshing={isRefreshing && !query.isPaused}
        ListEmptyComponent={
          isReady ? null : (
            <QueryStatus query={query} loading={loading} offline={offline} failed={failed} empty={empty} />
          )
        }
        ListFooterComponent={
          isReady ? (
            <ListEnd
              state={listEnd(query)}
              endLabel={endLabel}
              endAction={endAction}
              onMore={() => query.fetchNextPage?.()}
            />
          ) : null
        }
      />
      <RefreshNotice query={query} offlineLabel={offline?.notice} />
      {search === undefined ? null : <SearchAnnouncement search={search.trim()} hasResults={isReady} />}
    </View>
  );
}

const NO_ROWS: never[] = [];
/** About as many rows as fit on a phone. The list would otherwise render two, measure them, render two more and so on. */
const FIRST_ROWS = { initialDrawBatchSize: 8 };
