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
 * Marks a conversation as read up to the newest message of the other user, while the user sees it. Each message is
 * marked only once, so a conversation that was marked as unread by hand stays unread until the next message.
 */
export function useReadMark({ conversationRef, unreadCount, messages, focused }: ReadMarkOptions) {
  const isForeground = useIsForeground();
  const lastReceived = messages.findLast(
    ({ direction, state }) => direction !== 'self' && state === 'visible',
  );
  // If the other user has not written anything, the conversation was marked as unread by hand.
  const newest = (lastReceived ?? messages.at(-1))?.id;
  const isDue = focused && isForeground && unreadCount > 0;
  const keepUnmarked = useMarkRead(isDue ? newest : undefined, (id) => markRead(conversationRef, id));
  return {
    /** Prevents the current messages from being marked as read. */
    keepUnread: () => keepUnmarked(newest),
  };
}
