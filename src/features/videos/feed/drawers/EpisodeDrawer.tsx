import { useRef, useState } from 'react';
import {
  ActivityIndicator,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  StyleSheet,
  View,
} from 'react-native';
import type { ArchiveItem } from '@/core/contract/records/videos';
import { Icon, Pressable44, Text } from '@/ui/primitives';
import { CheckIcon, SortAscendingIcon, SortDescendingIcon } from '@/ui/primitives/icons';
import { swipeToCloseStyle } from '@/ui/sheets/swipeToCloseStyle';
import { components, spacing, useTheme } from '@/ui/theme';
import type { FeedOrder } from '../../archive/archiveOrder';
import type { ListEnd } from '../../archive/archiveQueries';
import type { ContentRotation } from '../../player/rotation/gravityRotation';
import { EpisodeList } from './EpisodeList';
import { SheetShell } from './SheetShell';

export interface EpisodeDrawerProps {
  visible: boolean;
  /** The loaded episodes, in the feed's order. */
  items: ArchiveItem[];
  activeIndex: number;
  order?: FeedOrder;
  totalItems?: number;
  /** The episodes that are not loaded yet, before and after the loaded ones. */
  before?: ListEnd;
  after?: ListEnd;
  onToggleOrder?: () => void;
  onSelect: (index: number) => void;
  onClose: () => void;
  /** Shows a side panel in the fullscreen video instead of a bottom sheet. The panel has the video's `rotation`. */
  inline?: boolean;
  rotation?: ContentRotation;
}

const ROW_HEIGHT = components.listItem.height;
const MAX_LIST_HEIGHT = 320;
/** How many rows are visible above the current one when the list opens. */
const ROWS_BEFORE = 2;
/** Earlier episodes are loaded when fewer rows than this are left above the visible ones. */
const PRELOAD_ROWS = 3;

export function EpisodeDrawer({
  visible,
  items,
  activeIndex,
  order = 'desc',
  totalItems,
  before,
  after,
  onToggleOrder,
  onSelect,
  onClose,
  inline = false,
  rotation,
}: EpisodeDrawerProps) {
  const offset = useRef(0);
  const [isAtTop, setIsAtTop] = useState(true);
  if (!visible && !isAtTop) setIsAtTop(true);
  const rows = items.length + (after?.isLoading ? 1 : 0);

  function onScroll({ nativeEvent: { contentOffset } }: NativeSyntheticEvent<NativeScrollEvent>) {
    const isScrollingUp = contentOffset.y < offset.current;
    offset.current = contentOffset.y;
    setIsAtTop(contentOffset.y <= 0);
    // Load only when the user scrolls up: the list may also open near its start.
    if (isScrollingUp && contentOffset.y < PRELOAD_ROWS * ROW_HEIGHT) before?.load();
  }
  return (
    <SheetShell
      visible={visible}
      title="选集"
      onClose={onClose}
      inline={inline}
      rotation={rotation}
      contentPulls={isAtTop}
      action={onToggleOrder ? <OrderButton order={order} onPress={onToggleOrder} /> : null}
    >
      {order === 'asc' && totalItems !== undefined ? (
        <Text role="micro" tone="secondary" tabular style={styles.loaded}>
          已加载 {items.length} / 共 {totalItems} 条
        </Text>
      ) : null}
      <View style={inline ? styles.fill : { height: Math.min(rows * ROW_HEIGHT, MAX_LIST_HEIGHT) }}>
        <EpisodeList
          // The current episode has another place in the other order, so the list is created again.
          key={order}
          testID="episode-drawer-list"
          data={items}
          keyExtractor={({ id }) => String(id)}
          initialScrollIndex={Math.max(0, activeIndex - ROWS_BEFORE)}
          contentContainerStyle={isAtTop ? swipeToCloseStyle : undefined}
          onScroll={onScroll}
          onEndReached={after?.load}
          onEndReachedThreshold={0.4}
          ListFooterComponent={after?.isLoading ? LoadingMore : null}
          renderItem={({ item, index }) => (
            <EpisodeRow
              item={item}
              current={index === activeIndex}
              onPress={() => {
                onSelect(index);
                onClose();
              }}
            />
          )}
        />
      </View>
    </SheetShell>
  );
}

function OrderButton({ order, onPress }: { order: FeedOrder; onPress: () => void }) {
  const isNewestFirst = order === 'desc';
  const name = isNewestFirst ? '最新优先' : '最早优先';
  return (
    <Pressable44
      accessibilityLabel={`切换排序：当前${name}`}
      accessibilityState={{ selected: !isNewestFirst }}
      onPress={onPress}
      style={[styles.row, styles.order]}
    >
      <Icon icon={isNewestFirst ? SortDescendingIcon : SortAscendingIcon} size={22} tone="secondary" />
      <Text role="caption" tone="secondary">
        {name}
      </Text>
    </Pressable44>
  );
}

interface EpisodeRowProps {
  item: ArchiveItem;
  current: boolean;
  onPress: () => void;
}

function EpisodeRow({ item: { title, episodeNumber }, current, onPress }: EpisodeRowProps) {
  const isEpisode = episodeNumber > 0;
  return (
    <Pressable44
      accessibilityLabel={isEpisode ? `EP${episodeNumber}，${title}` : title}
      accessibilityState={{ selected: current }}
      aria-current={current}
      onPress={onPress}
      style={[styles.row, styles.episode]}
    >
      <Text role="callout" tone={current ? 'playing' : 'primary'} numberOfLines={1} style={styles.name}>
        {isEpisode ? `EP${String(episodeNumber).padStart(2, '0')} · ${title}` : title}
      </Text>
      {current ? <Icon icon={CheckIcon} size={20} tone="playing" /> : null}
    </Pressable44>
  );
}

function LoadingMore() {
  const { colors } = useTheme();
  return (
    <ActivityIndicator
      testID="episode-loading-more"
      accessibilityLabel="正在加载更多选集"
      color={colors['text.secondary']}
      style={{ height: ROW_HEIGHT }}
    />
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  loaded: { paddingHorizontal: spacing.pageMargin, paddingBottom: spacing[2] },
  order: { flexDirection: 'row', alignItems: 'center', gap: spacing[1], paddingHorizontal: 0 },
  episode: { flexDirection: 'row', alignItems: 'center', gap: spacing[3] },
  name: { flex: 1 },
  row: { justifyContent: 'center', height: ROW_HEIGHT, paddingHorizontal: spacing.pageMargin },
});
