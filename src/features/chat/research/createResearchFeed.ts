import { createStore } from 'zustand/vanilla';
import { fillPath } from '@/core/operations';
import { operationPath, type Services } from '@/core/services';
import type { ResumableSseStatus } from '@/core/streams/resumableSse';

/** How it goes with the live events of a job since its screen was opened. */
export interface ResearchProgress {
  status: 'idle' | ResumableSseStatus;
  events: number;
  /** How often events may have been missed. */
  gaps: number;
}

/** The live events of one job. They only say that there is news; what it is stands in the job. */
export function createResearchFeed(researchJobId: string, onNews: () => void) {
  const progress = createStore<ResearchProgress>(() => ({ status: 'idle', events: 0, gaps: 0 }));
  let lastEventId: string | null = null;

  return {
    progress,

    /** Listens on from the last event that was heard. Returns how to stop. */
    listen({ sse }: Pick<Services, 'sse'>): () => void {
      let isListening = true;
      const handle = sse.connect({
        operationId: 'streamResearchJobEvents',
        path: fillPath(operationPath('streamResearchJobEvents'), { researchJobId }),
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

export type ResearchFeed = ReturnType<typeof createResearchFeed>;
