import { useImperativeHandle, useRef, useState } from 'react';
import { FlatList } from 'react-native';
import { spacing } from '@/ui/theme';
import { AT_NEWEST, type MessageListProps } from './messageListProps';
import { OlderMessagesStatus } from './OlderMessagesStatus';
import { renderScroll } from './renderScroll';

/**
 * The messages with the newest at the bottom. The list stands on its head: its beginning is where it opens, where it
 * stays when the keyboard comes, and from where it grows. Whoever reads further up is not moved.
 */
export function InvertedMessageList<Message extends { id: string }>({
  ref,
  messages,
  older,
  onOlder,
  onViewableItemsChanged,
  isGrowing = false,
  renderMessage,
}: MessageListProps<Message>) {
  const list = useRef<FlatList<Message>>(null);
  const [isAtNewest, setIsAtNewest] = useState(true);
  useImperativeHandle(ref, () => ({
    // A phone breaks an animation off as soon as the row arrives for which it was started.
    scrollToNewest: () => list.current?.scrollToOffset({ offset: 0, animated: false }),
  }));
  return (
    <FlatList
      ref={list}
      testID="dm-message-list"
      inverted
      renderScrollComponent={renderScroll}
      data={[...messages].reverse()}
      keyExtractor={({ id }) => id}
      renderItem={({ item }) => renderMessage(item)}
      // What keeps the place looks for the first row among those that are attached.
      removeClippedSubviews={false}
      maintainVisibleContentPosition={{
        // Whoever reads in a message that grows is held by the one before it.
        minIndexForVisible: isGrowing && !isAtNewest ? 1 : 0,
        autoscrollToTopThreshold: AT_NEWEST,
      }}
      onScroll={({ nativeEvent }) => setIsAtNewest(nativeEvent.contentOffset.y <= AT_NEWEST)}
      scrollEventThrottle={64}
      onViewableItemsChanged={onViewableItemsChanged}
      keyboardShouldPersistTaps="handled"
      initialNumToRender={15}
      windowSize={11}
      // A short conversation begins under the header.
      contentContainerStyle={{ flexGrow: 1, justifyContent: 'flex-end', paddingVertical: spacing[2] }}
      onEndReached={() => {
        if (older === 'idle') onOlder();
      }}
      onEndReachedThreshold={1}
      onScrollBeginDrag={() => {
        if (older === 'failed') onOlder();
      }}
      ListFooterComponent={<OlderMessagesStatus state={older} onRetry={onOlder} />}
    />
  );
}
