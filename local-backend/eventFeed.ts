import type { OperationRequest } from './operation';

interface FeedEvent {
  id: number;
  event: string;
  data: unknown;
}

const MAX_STORED_EVENTS = 200;
const KEEP_ALIVE_MS = 15_000;

/** Server-sent events. A client that reconnects with the ID of its last event receives the ones that it has missed. */
export function createEventFeed() {
  const stored: FeedEvent[] = [];
  const listeners = new Set<(event: FeedEvent) => void>();
  let lastId = 0;

  return {
    publish(event: string, data: unknown): void {
      const next = { id: ++lastId, event, data };
      stored.push(next);
      if (stored.length > MAX_STORED_EVENTS) stored.shift();
      for (const listener of listeners) listener(next);
    },

    /** The event stream for one client. If the missed events are no longer stored, it starts with a "reset" event. */
    listen(
      { headers }: Pick<OperationRequest, 'headers'>,
      isWanted: (data: unknown) => boolean = () => true,
    ) {
      const lastSeenId = headers.get('last-event-id');
      let listener: (event: FeedEvent) => void;
      let keepAlive: ReturnType<typeof setInterval>;
      const body = new ReadableStream<string>({
        start(controller) {
          listener = ({ id, event, data }) => {
            if (isWanted(data))
              controller.enqueue(`id: ${id}\nevent: ${event}\ndata: ${JSON.stringify(data)}\n\n`);
          };
          // The client receives the headers together with the first bytes.
          controller.enqueue(': listening\n\n');
          const isGap =
            lastSeenId && (Number(lastSeenId) < lastId - stored.length || !(Number(lastSeenId) <= lastId));
          if (isGap) controller.enqueue('event: reset\ndata: {}\n\n');
          else if (lastSeenId) stored.filter(({ id }) => id > Number(lastSeenId)).forEach(listener);
          listeners.add(listener);
          keepAlive = setInterval(() => controller.enqueue(': still here\n\n'), KEEP_ALIVE_MS);
        },
        cancel() {
          clearInterval(keepAlive);
          listeners.delete(listener);
        },
      });
      return new Response(body.pipeThrough(new TextEncoderStream()), {
        headers: { 'Content-Type': 'text/event-stream' },
      });
    },
  };
}

export type EventFeed = ReturnType<typeof createEventFeed>;
