import type { StoreApi } from 'zustand/vanilla';
import type { StageView } from './stageView';
import type { VideoPause, VideoStageProps } from './videoStageProps';

interface CallerReportsOptions {
  view: StoreApi<StageView>;
  inputs(): VideoStageProps;
  /** Whether the fault is in the video, and not in the network. */
  isDamaged(uri: string | null): boolean;
  isPaused(): boolean;
}

/** Tells the caller when the active video turns out to be unplayable, and when the selected one is paused. */
export function createCallerReports({ view, inputs, isDamaged, isPaused }: CallerReportsOptions) {
  let isUnplayable = false;
  let reportedPause: VideoPause | null = null;

  function reportUnplayable() {
    const { active, uri, onUnplayable } = inputs();
    const { problem } = view.getState();
    const wasUnplayable = isUnplayable;
    isUnplayable = active && (problem === 'unavailable' || (problem !== null && isDamaged(uri)));
    // The caller may open another video then, which would start to play although the user has paused.
    if (isUnplayable && !wasUnplayable && !isPaused()) onUnplayable?.();
  }

  /** Null while that is still open: a new stage does not know whether the video was paused before. */
  function currentPause(): VideoPause | null {
    const { autoplay, isSelected } = inputs();
    const { engine, playing, pausedChrome, hasUserStarted } = view.getState();
    if (isSelected === false || playing) return 'none';
    const wasPaused = reportedPause !== null && reportedPause !== 'none';
    if (!engine) return pausedChrome || wasPaused ? 'withoutPlayer' : null;
    return pausedChrome || (autoplay === false && !hasUserStarted) ? 'withPlayer' : null;
  }

  function reportPause() {
    const pause = currentPause();
    if (!pause || pause === reportedPause) return;
    reportedPause = pause;
    inputs().onPauseChange?.(pause);
  }

  /** Called whenever the stage or its props change. */
  return function report(): void {
    reportUnplayable();
    reportPause();
  };
}
