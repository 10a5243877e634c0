import { isPositionGone } from '@/core/cache/pagedListOptions';
import type { ThreadPage } from './thread';

interface RefetchOptions<Message> {
  /** Returns all loaded messages, oldest first. */
  getMessages(): readonly Message[];
  load(cursor: string): Promise<ThreadPage<Message>>;
  /** Called with the current version of the page before the message `end`. */
  onRefetched(end: string, page: ThreadPage<Message>): void;
}

/**
 * Remembers which older messages of a conversation may have changed, and the cursors that request them again. Only the
 * pages with visible messages are refetched.
 */
export function createOlderRefetch<Message extends { id: string }>() {
  /** For the first message of each loaded page, the cursor of the page before it. */
  const cursors = new Map<string, string>();
  let stale = new Set<string>();
  let visible: readonly string[] = [];
  let changes = 0;
  let running: Promise<void> | null = null;

  function addPage({ items: [first], nextCursor }: ThreadPage<Message>) {
    if (first && nextCursor) cursors.set(first.id, nextCursor);
  }

  async function refetchVisible({ getMessages, load, onRefetched }: RefetchOptions<Message>) {
    for (let id = findStale(); id; id = findStale()) {
      const messages = getMessages();
      const staleIndex = messages.findIndex((message) => message.id === id);
      const end = messages.findIndex((message, index) => index > staleIndex && cursors.has(message.id));
      const endId = messages[end]?.id;
      const cursor = endId && cursors.get(endId);
      if (staleIndex < 0 || !cursor) {
        stale.delete(id);
        continue;
      }
      const changesBefore = changes;
      const page = await load(cursor).catch((error) => {
        if (!isPositionGone(error)) throw error;
        return null;
      });
      if (!page) {
        // The message of this cursor was deleted. The page after it returns another cursor.
        cursors.delete(endId);
        continue;
      }
      addPage(page);
      onRefetched(endId, page);
      // If a message has changed during the request, the response may lack that change. Request the page again.
      if (changes !== changesBefore) continue;
      const first = messages.findIndex((message) => message.id === page.items[0]?.id);
      // If messages were deleted, the page may end after the wanted one. Then the page before it is next.
      const start = page.nextCursor && first < end ? Math.max(first, 0) : 0;
      for (const message of messages.slice(start, end)) stale.delete(message.id);
    }
  }
  const findStale = () => visible.find((id) => stale.has(id));

  return {
    addPage,
    /** Call this before a page is requested for the first time, and the returned function with the response. */
    startPage() {
      const changesBefore = changes;
      return (page: ThreadPage<Message>) => {
        addPage(page);
        if (changes !== changesBefore) for (const { id } of page.items) stale.add(id);
      };
    },
    /** Call this when any of these messages may have changed. */
    invalidate(messages: readonly Message[]) {
      changes += 1;
      stale = new Set(messages.map(({ id }) => id));
    },
    setVisible(ids: readonly string[]) {
      visible = ids;
    },
    /** Refetches the visible messages that may have changed. Parallel calls share their requests. */
    refetchVisible(options: RefetchOptions<Message>): Promise<void> {
      running ??= refetchVisible(options).finally(() => {
        running = null;
      });
      return running;
    },
  };
}
