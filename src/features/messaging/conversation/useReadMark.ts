import type { MessagingMessage } from '@/core/contract/records/messaging';
import { useIsForeground } from '@/ui/hooks';
import { markRead } from '../readMarks';
import { useMarkRead } from '../useMarkRead';

interface ReadMarkOptions {
  conversationRef: string;
  unreadCount: number;
  messages: readonly MessagingMessage[];
  focused: boolean;
}

/**
 * Marks a conversation read through the newest message of the other side, while somebody is looking. Once for each
 * message: what is marked unread by hand stays so until another one arrives.
 */
export function useReadMark({ conversationRef, unreadCount, messages, focused }: ReadMarkOptions) {
  const isForeground = useIsForeground();
  const theirs = messages.findLast(({ direction, state }) => direction !== 'self' && state === 'visible');
  // Where the other side has said nothing, the conversation was marked unread by hand.
  const newest = (theirs ?? messages.at(-1))?.id;
  const isDue = focused && isForeground && unreadCount > 0;
  const countAsMarked = useMarkRead(isDue ? newest : undefined, (id) => markRead(conversationRef, id));
  return {
    /** What is there counts as seen, and is not marked again. */
    leaveUnread: () => countAsMarked(newest),
  };
}
