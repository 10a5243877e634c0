import { createStore } from 'zustand/vanilla';
import type { ResumableSseOptions, ResumableSseStatus, ResumableSseTransport } from './resumableSse';

/** How it goes with the live events since their screen was opened. */
export interface FeedProgress {
  status: 'idle' | ResumableSseStatus;
  events: number;
  /** How often events may have been missed. */
  gaps: number;
}

/** Live events that only say that there is news of what a screen shows. What it is stands in the record itself. */
export function createNewsFeed(operationId: ResumableSseOptions['operationId'], onNews: () => void) {
  const progress = createStore<FeedProgress>(() => ({ status: 'idle', events: 0, gaps: 0 }));
  let lastEventId: string | null = null;

  return {
    progress,

    /** Listens on from the last event that was heard. Returns how to stop. */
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
          onNews();
          return true;
        },
        onGap() {
          if (!isListening) return;
          progress.setState(({ gaps }) => ({ gaps: gaps + 1 }));
          onNews();
        },
        onStatus(status) {
          if (!isListening) return;
          progress.setState({ status });
          // Nobody knows what has happened before the first event.
          if (status === 'open' && lastEventId === null) onNews();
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
