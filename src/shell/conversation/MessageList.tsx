import { useEffect, useRef, useState } from 'react';
import type { ViewToken } from 'react-native';
import { useScreenReaderEnabled } from '@/ui/hooks';
import { InvertedMessageList } from './InvertedMessageList';
import type { ArrivalWords, MessageListProps } from './messageListProps';
import { NewMessageAnnouncer } from './NewMessageAnnouncer';
import { ScreenReaderMessageList } from './ScreenReaderMessageList';

interface SeenProps {
  /** Called with the ID of the oldest visible message. */
  onSeen?: (oldestId: string) => void;
}

/** The messages of a conversation. Opens at the newest one. */
export function MessageList<Message extends { id: string }>({
  onSeen,
  spokenOf,
  isWhole,
  ...props
}: Omit<MessageListProps<Message>, 'onViewableItemsChanged'> & ArrivalWords<Message> & SeenProps) {
  const isUpright = useScreenReaderEnabled();
  const latest = useRef({ onSeen, isUpright });
  useEffect(() => {
    latest.current = { onSeen, isUpright };
  }, [onSeen, isUpright]);
  // A list does not accept another function later.
  const [tellSeen] = useState(() => ({ viewableItems }: { viewableItems: ViewToken<Message>[] }) => {
    const oldest = viewableItems.at(latest.current.isUpright ? 0 : -1);
    if (oldest) latest.current.onSeen?.(oldest.item.id);
  });
  const List = isUpright ? ScreenReaderMessageList : InvertedMessageList;
  return (
    <>
      <List {...props} onViewableItemsChanged={tellSeen} />
      <NewMessageAnnouncer messages={props.messages} spokenOf={spokenOf} isWhole={isWhole} />
    </>
  );
}
