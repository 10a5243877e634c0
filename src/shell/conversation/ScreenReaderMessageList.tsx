import { useImperativeHandle, useRef, useState } from 'react';
import { FlatList, type ScrollView } from 'react-native';
import { spacing } from '@/ui/theme';
import { AT_NEWEST, type MessageListProps } from './messageListProps';
import { OlderMessagesStatus } from './OlderMessagesStatus';

/** So many messages are there when it opens, and so many more whenever somebody comes near the first of them. */
const STEP = 20;

/**
 * For those who hear the screen. Phones read a list that stands on its head from its newest message back, so this one
 * does not. Only rows that were measured can stand above its place: it grows upwards from the newest few.
 */
export function ScreenReaderMessageList<Message extends { id: string }>({
  ref,
  messages,
  older,
  onOlder,
  onViewableItemsChanged,
  renderMessage,
}: MessageListProps<Message>) {
  const list = useRef<FlatList<Message>>(null);
  const isAtNewest = useRef(true);
  const offset = useRef(0);
  /** Null once all that are loaded are shown. */
  const [firstId, setFirstId] = useState(messages.at(-STEP)?.id ?? null);
  const start = Math.max(
    0,
    messages.findIndex(({ id }) => id === firstId),
  );
  const scrollToNewest = () =>
    // The list itself only guesses where rows end that are new.
    (list.current?.getScrollResponder() as ScrollView | null | undefined)?.scrollToEnd({ animated: false });
  const follow = () => isAtNewest.current && scrollToNewest();
  useImperativeHandle(ref, () => ({
    scrollToNewest() {
      // What it is called for may not be drawn yet.
      isAtNewest.current = true;
      scrollToNewest();
    },
  }));
  return (
    <FlatList
      ref={list}
      testID="dm-message-list"
      data={messages.slice(start)}
      keyExtractor={({ id }) => id}
      renderItem={({ item }) => renderMessage(item)}
      removeClippedSubviews={false}
      maintainVisibleContentPosition={{ minIndexForVisible: 0 }}
      onLayout={follow}
      onContentSizeChange={follow}
      onScroll={({ nativeEvent: { contentOffset, contentSize, layoutMeasurement } }) => {
        const below = contentSize.height - layoutMeasurement.height - contentOffset.y;
        // Only who goes up leaves the newest message. What arrives takes them along.
        if (below <= AT_NEWEST) isAtNewest.current = true;
        else if (contentOffset.y < offset.current) isAtNewest.current = false;
        offset.current = contentOffset.y;
      }}
      scrollEventThrottle={64}
      onViewableItemsChanged={onViewableItemsChanged}
      keyboardShouldPersistTaps="handled"
      initialNumToRender={STEP}
      windowSize={11}
      contentContainerStyle={{ paddingVertical: spacing[2] }}
      onStartReached={() => {
        if (start > 0) setFirstId(messages[start - STEP]?.id ?? null);
        else if (older === 'idle') onOlder();
      }}
      onStartReachedThreshold={1}
      ListHeaderComponent={<OlderMessagesStatus state={older} onRetry={onOlder} />}
    />
  );
}
