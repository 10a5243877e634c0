import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { callServer } from '@/core/callServer';
import type { MessagingConversationSearchHit } from '@/core/contract/records/messaging';
import { useSingleAction } from '@/ui/form';
import { showToast } from '@/ui/toastStore';
import { HIT_HAS_CHANGED, type Hit, readHit } from './readHit';
import { type SearchTarget, searchTarget } from './searchTarget';

const FAILURE = '会话内搜索失败';

/** Finds messages of one conversation. What was found stays for the next look at it. */
export function useConversationSearch(
  conversationRef: string,
  /** A hit is to be shown in place of the conversation. */
  onHit: (hit: Hit) => void,
) {
  const [sought] = useState(() => {
    const parked = searchTarget.peek();
    return parked?.conversationRef === conversationRef ? parked : null;
  });
  const [isOpen, setIsOpen] = useState(sought !== null);
  const [text, setText] = useState(sought?.words ?? '');
  const [hits, setHits] = useState<readonly MessagingConversationSearchHit[]>([]);
  const { pending: isSearching, run } = useSingleAction();
  /** How often it was closed: an answer from before is not waited for any more. */
  const closings = useRef(0);

  const ask = <Data>(question: () => Promise<Data>, use: (data: Data) => void, failure: string) =>
    run(async () => {
      const before = closings.current;
      try {
        const data = await question();
        if (before === closings.current) use(data);
      } catch {
        if (before === closings.current) showToast(failure);
      }
    });

  function close() {
    closings.current += 1;
    setIsOpen(false);
  }

  const search = (q: string) =>
    callServer('searchMessagingConversationMessages', { params: { conversationRef, q } });

  function offer(found: readonly MessagingConversationSearchHit[]) {
    setHits(found);
    if (found.length === 0) showToast('会话内没有匹配消息');
  }

  function open(hit: Hit) {
    close();
    onHit(hit);
  }

  /** It may be further back than the search of one conversation reaches at once. Then the other finds are offered. */
  const goToSought = useEffectEvent(({ words, messageId }: SearchTarget) =>
    ask(
      async () => {
        const { items } = await search(words);
        const found = items.find(({ message }) => message.id === messageId);
        return { items, hit: found && (await readHit(conversationRef, found.contextCursor)) };
      },
      ({ items, hit }) => {
        offer(items);
        if (hit) open(hit);
      },
      FAILURE,
    ),
  );
  useEffect(() => {
    if (sought) {
      searchTarget.clear();
      goToSought(sought);
    }
    return () => {
      closings.current += 1;
    };
  }, [sought]);

  return {
    isOpen,
    text,
    setText,
    hits,
    isSearching,
    open: () => setIsOpen(true),
    close() {
      close();
      setHits([]);
    },

    async search() {
      const q = text.trim();
      if (!q) return;
      await ask(
        () => search(q),
        ({ items }) => offer(items),
        FAILURE,
      );
    },

    show: ({ contextCursor: cursor }: MessagingConversationSearchHit) =>
      ask(() => readHit(conversationRef, cursor), open, HIT_HAS_CHANGED),
  };
}

export type ConversationSearch = ReturnType<typeof useConversationSearch>;
