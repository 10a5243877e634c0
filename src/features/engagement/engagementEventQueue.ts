import type { EngagementEvent } from '@/core/contract/records/engagement';

/** One request takes this many events. */
export const MAX_EVENT_BATCH = 20;

interface EngagementEventQueueOptions {
  /** Called at every push and flush. While it returns false, events are dropped. */
  enabled(): boolean;
  send(events: readonly EngagementEvent[]): Promise<void>;
  onError?(error: unknown): void;
}

export type EngagementEventQueue = ReturnType<typeof createEngagementEventQueue>;

/** Collects events and sends them in batches. A failed batch is not retried. */
export function createEngagementEventQueue({ enabled, send, onError }: EngagementEventQueueOptions) {
  let events: EngagementEvent[] = [];

  async function sendBatch(): Promise<number> {
    if (!enabled()) events = [];
    const batch = events.splice(0, MAX_EVENT_BATCH);
    if (batch.length > 0) await send(batch);
    return batch.length;
  }

  /** Returns the number of events that were sent. */
  const flush = (): Promise<number> =>
    sendBatch().catch((error) => {
      onError?.(error);
      return 0;
    });

  return {
    push(event: EngagementEvent): void {
      if (!enabled()) return;
      events.push(event);
      if (events.length >= MAX_EVENT_BATCH) flush();
    },
    /** Sends the event at once, with all queued ones. Rejects when the server has not confirmed it. */
    async report(event: EngagementEvent): Promise<void> {
      events.push(event);
      if ((await sendBatch()) === 0) throw new Error('Events are disabled.');
    },
    flush,
    size: () => events.length,
  };
}
