import { createStore } from 'zustand/vanilla';
import type { ResumableSseOptions, ResumableSseStatus, ResumableSseTransport } from './resumableSse';

/** The connection of a feed, and what it has received since the feed was created. */
export interface FeedProgress {
  status: 'idle' | ResumableSseStatus;
  events: number;
  /** How often events may have been missed. */
  gaps: number;
}

/** A feed whose events only say that a record has changed. `onChange` has to refetch the record. */
export function createNewsFeed(operationId: ResumableSseOptions['operationId'], onChange: () => void) {
  const progress = createStore<FeedProgress>(() => ({ status: 'idle', events: 0, gaps: 0 }));
  let lastEventId: string | null = null;

  return {
    progress,

    /** Connects, and continues after the last received event. Returns a function that closes the connection. */
    listen({ connect }: ResumableSseTransport, path: string): () => void {
      let isListening = true;
      const handle = connect({
        operationId,
        path,
        lastEventId,
        onEvent({ id }) {
          if (!isListening) return false;
          if (id) lastEventId = id;
          progress.setState(({ events }) => ({ events: events + 1 }));
          onChange();
          return true;
        },
        onGap() {
          if (!isListening) return;
          progress.setState(({ gaps }) => ({ gaps: gaps + 1 }));
          onChange();
        },
        onStatus(status) {
          if (!isListening) return;
          progress.setState({ status });
          // There may have been changes before the first event.
          if (status === 'open' && lastEventId === null) onChange();
        },
      });
      return () => {
        isListening = false;
        handle.close();
        progress.setState({ status: 'closed' });
      };
    },
  };
}

export type NewsFeed = ReturnType<typeof createNewsFeed>;
