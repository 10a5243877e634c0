import { useFlag } from '@/core/services';
import { sleepTimerStore } from '@/features/playback/sleepTimer';
import { useLocalProgress } from './useLocalProgress';
import { createVideoProgressSyncPort } from './videoProgressSync';

/** Handles the progress reports of a screen's videos. */
export function useWatchProgress() {
  const progress = useLocalProgress(createVideoProgressSyncPort(useFlag('video_progress_sync')));
  const { report } = progress;
  function reportProgress(...progressReport: Parameters<typeof report>): void {
    report(...progressReport);
    // Android stops timers while the screen is off. A playing video still reports its progress, so check the sleep
    // timer here.
    sleepTimerStore.getState().evaluate();
  }
  return { ...progress, report: reportProgress };
}
