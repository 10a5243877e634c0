import { operationPath, type Services } from '@/core/services';

type Listener = () => void;

interface Feed {
  listeners: Set<Listener>;
  isOpen: boolean;
  close(): void;
}

const feeds = new WeakMap<Services['sse'], Map<string, Feed>>();

/**
 * Calls `onNews` whenever something has happened in the person's messages, or may have: whatever is shown is read again
 * then. All who listen share one connection. Returns how to stop.
 */
export function subscribeMessagingEventStream(
  { sse }: Pick<Services, 'sse'>,
  userId: string,
  onNews: Listener,
): () => void {
  const known = feeds.get(sse) ?? new Map<string, Feed>();
  feeds.set(sse, known);

  const forget = (feed: Feed) => {
    if (known.get(userId) === feed) known.delete(userId);
  };

  function open(): Feed {
    const feed: Feed = { listeners: new Set(), isOpen: false, close: () => handle.close() };
    known.set(userId, feed);
    const tell = () => {
      for (const listener of [...feed.listeners]) listener();
    };
    const handle = sse.connect({
      operationId: 'streamMessagingEvents',
      path: operationPath('streamMessagingEvents'),
      onEvent() {
        tell();
        return true;
      },
      onGap: tell,
      onStatus(status) {
        feed.isOpen = status === 'open';
        // Nobody knows what has happened before the first event.
        if (feed.isOpen && handle.lastEventId === null) tell();
        if (status !== 'closed') return;
        // The server has refused for good. Those who listen read once more, and whoever comes next may try again.
        forget(feed);
        tell();
      },
    });
    return feed;
  }

  const feed = known.get(userId) ?? open();
  feed.listeners.add(onNews);
  // What came before is news to whoever joins.
  if (feed.isOpen) onNews();
  return () => {
    feed.listeners.delete(onNews);
    if (feed.listeners.size > 0) return;
    forget(feed);
    feed.close();
  };
}
