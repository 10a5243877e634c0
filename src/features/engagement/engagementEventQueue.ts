import type { EngagementEvent } from '@/core/contract/records/engagement';

/** As many events as one request takes. */
export const MAX_EVENT_BATCH = 20;

interface EngagementEventQueueOptions {
  /** Asked at every push and flush. While it says no, events are forgotten. */
  enabled(): boolean;
  send(events: readonly EngagementEvent[]): Promise<void>;
  onError?(error: unknown): void;
}

export type EngagementEventQueue = ReturnType<typeof createEngagementEventQueue>;

/** Gathers what a viewer does and reports it in batches. A batch that fails is lost. */
export function createEngagementEventQueue({ enabled, send, onError }: EngagementEventQueueOptions) {
  let events: EngagementEvent[] = [];

  async function sendBatch(): Promise<number> {
    if (!enabled()) events = [];
    const batch = events.splice(0, MAX_EVENT_BATCH);
    if (batch.length > 0) await send(batch);
    return batch.length;
  }

  /** Resolves to the number of events that were sent. */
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
    /** Sends it at once, with all that waits, and rejects when the server has not confirmed it. */
    async report(event: EngagementEvent): Promise<void> {
      events.push(event);
      await sendBatch();
    },
    flush,
    size: () => events.length,
  };
}
