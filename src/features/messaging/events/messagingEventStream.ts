import { operationPath, type Services } from '@/core/services';

/** Told how many events have come; Infinity when nobody knows. */
type Listener = (news: number) => void;

interface Feed {
  listeners: Set<Listener>;
  isOpen: boolean;
  /** Another one after each news. */
  latest: object;
  close(): void;
}

const feeds = new WeakMap<Services['sse'], Map<string, Feed>>();

/** After so long a feed that was refused is asked for once more. */
const PAUSE_AFTER_REFUSAL_MS = 60_000;

/** Stands for all that has happened so far. */
export const latestNews = ({ sse }: Pick<Services, 'sse'>, userId: string): object | undefined =>
  feeds.get(sse)?.get(userId)?.latest;

/**
 * Calls `onNews` whenever something has happened in the person's messages, or may have: whatever is shown is read again
 * then. All who listen share one connection. Who joins says what they have `heard` of it. Returns how to stop.
 */
export function subscribeMessagingEventStream(
  { sse }: Pick<Services, 'sse'>,
  userId: string,
  onNews: Listener,
  heard?: object,
): () => void {
  const known = feeds.get(sse) ?? new Map<string, Feed>();
  feeds.set(sse, known);

  function open(): Feed {
    const feed: Feed = { listeners: new Set(), isOpen: false, latest: {}, close: () => {} };
    known.set(userId, feed);
    const tell = (news: number) => {
      feed.latest = {};
      for (const listener of [...feed.listeners]) listener(news);
    };
    const tellOfAnything = () => tell(Number.POSITIVE_INFINITY);

    function connect() {
      let isFailing = false;
      const handle = sse.connect({
        operationId: 'streamMessagingEvents',
        path: operationPath('streamMessagingEvents'),
        onEvent() {
          tell(1);
          return true;
        },
        onGap: tellOfAnything,
        onStatus(status) {
          feed.isOpen = status === 'open';
          // Nobody knows what has happened before the first event, nor while one try after the other fails.
          if (feed.isOpen ? handle.lastEventId === null : isFailing && status === 'reconnecting') {
            tellOfAnything();
          }
          isFailing = status === 'reconnecting';
          if (status !== 'closed' || feed.listeners.size === 0) return;
          const pause = setTimeout(connect, PAUSE_AFTER_REFUSAL_MS);
          feed.close = () => clearTimeout(pause);
        },
      });
      feed.close = handle.close;
    }
    connect();
    return feed;
  }

  const feed = known.get(userId) ?? open();
  feed.listeners.add(onNews);
  // What came before is news to whoever joins.
  if (feed.isOpen && feed.latest !== heard) onNews(Number.POSITIVE_INFINITY);
  return () => {
    feed.listeners.delete(onNews);
    if (feed.listeners.size > 0) return;
    if (known.get(userId) === feed) known.delete(userId);
    feed.close();
  };
}
