import { useEffect, useRef, useState } from 'react';
import type { MessagingMessage } from '@/core/contract/records/messaging';
import { growingPause } from '@/core/growingPause';
import { useIsForeground } from '@/ui/hooks';
import { markRead } from '../readMarks';

const LONGEST_PAUSE_MS = 60_000;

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
  const marked = useRef<string | undefined>(undefined);
  const [failures, setFailures] = useState(0);
  const isDue = focused && isForeground && unreadCount > 0;

  useEffect(() => {
    if (!isDue || !newest || newest === marked.current) return;
    let isCurrent = true;
    const attempt = () => {
      marked.current = newest;
      markRead(conversationRef, newest).then(
        () => isCurrent && setFailures(0),
        () => {
          if (marked.current === newest) marked.current = undefined;
          if (isCurrent) setFailures((count) => count + 1);
        },
      );
    };
    const pause = setTimeout(attempt, failures && growingPause(failures, LONGEST_PAUSE_MS));
    return () => {
      isCurrent = false;
      clearTimeout(pause);
    };
  }, [conversationRef, failures, isDue, newest]);

  return {
    /** What is there counts as seen, and is not marked again. */
    leaveUnread: () => {
      marked.current = newest;
    },
  };
}
