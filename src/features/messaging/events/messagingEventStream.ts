import { operationPath, type Services } from '@/core/services';

/** `eventCount` is infinite when events may have been missed. */
type Listener = (eventCount: number) => void;

interface Feed {
  listeners: Set<Listener>;
  isOpen: boolean;
  /** A new object after each event, which identifies it. */
  lastEvent: object;
  close(): void;
}

const feeds = new WeakMap<Services['sse'], Map<string, Feed>>();

/** How long to wait after the server has rejected the connection. */
const RECONNECT_DELAY_MS = 60_000;

/** Identifies the latest event, for `lastEvent` in later subscriptions. */
export const lastEventOf = ({ sse }: Pick<Services, 'sse'>, userId: string): object | undefined =>
  feeds.get(sse)?.get(userId)?.lastEvent;

/**
 * Calls `onEvents` when the user's messages have changed, or may have: refetch what is shown. All subscribers share one
 * connection. `lastEvent` is the latest event that the subscriber's data includes. If there were others since,
 * `onEvents` is called at once. Returns an unsubscribe function.
 */
export function subscribeMessagingEventStream(
  { sse }: Pick<Services, 'sse'>,
  userId: string,
  onEvents: Listener,
  lastEvent?: object,
): () => void {
  const feedsByUser = feeds.get(sse) ?? new Map<string, Feed>();
  feeds.set(sse, feedsByUser);

  function open(): Feed {
    const feed: Feed = { listeners: new Set(), isOpen: false, lastEvent: {}, close: () => {} };
    feedsByUser.set(userId, feed);
    const notify = (eventCount: number) => {
      feed.lastEvent = {};
      for (const listener of [...feed.listeners]) listener(eventCount);
    };
    const notifyOfMissedEvents = () => notify(Number.POSITIVE_INFINITY);

    function connect() {
      let isFailing = false;
      const handle = sse.connect({
        operationId: 'streamMessagingEvents',
        path: operationPath('streamMessagingEvents'),
        onEvent() {
          notify(1);
          return true;
        },
        onGap: notifyOfMissedEvents,
        onStatus(status) {
          feed.isOpen = status === 'open';
          // Events may have been missed before the first one, and while the connection fails repeatedly.
          if (feed.isOpen ? handle.lastEventId === null : isFailing && status === 'reconnecting') {
            notifyOfMissedEvents();
          }
          isFailing = status === 'reconnecting';
          if (status !== 'closed' || feed.listeners.size === 0) return;
          const pause = setTimeout(connect, RECONNECT_DELAY_MS);
          feed.close = () => clearTimeout(pause);
        },
      });
      feed.close = handle.close;
    }
    connect();
    return feed;
  }

  const feed = feedsByUser.get(userId) ?? open();
  feed.listeners.add(onEvents);
  // Events before the subscription may have been missed.
  if (feed.isOpen && feed.lastEvent !== lastEvent) onEvents(Number.POSITIVE_INFINITY);
  return () => {
    feed.listeners.delete(onEvents);
    if (feed.listeners.size > 0) return;
    if (feedsByUser.get(userId) === feed) feedsByUser.delete(userId);
    feed.close();
  };
}
