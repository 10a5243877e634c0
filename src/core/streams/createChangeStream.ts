import { createStore } from 'zustand/vanilla';
import type { ResumableSseOptions, ResumableSseStatus, ResumableSseTransport } from './resumableSse';

/** The state of the connection, and what has been received since the stream was created. */
export interface ChangeStreamProgress {
  status: 'idle' | ResumableSseStatus;
  events: number;
  /** How often events may have been missed. */
  gaps: number;
}

/** A stream whose events only say that a record has changed. `onChange` has to refetch the record. */
export function createChangeStream(operationId: ResumableSseOptions['operationId'], onChange: () => void) {
  const progress = createStore<ChangeStreamProgress>(() => ({ status: 'idle', events: 0, gaps: 0 }));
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

export type ChangeStream = ReturnType<typeof createChangeStream>;
