import type { StoreApi } from 'zustand/vanilla';
import type { StageView } from './stageView';
import type { VideoStageProps } from './videoStageProps';

interface CallerReportsOptions {
  view: StoreApi<StageView>;
  inputs(): VideoStageProps;
  /** Whether the fault is in the video, and not in the network. */
  isDamaged(uri: string | null): boolean;
}

/** Tells the caller when the active video turns out to be unplayable, and when the selected one is paused. */
export function createCallerReports({ view, inputs, isDamaged }: CallerReportsOptions) {
  let isUnplayable = false;
  let isPaused = false;

  function reportUnplayable() {
    const { active, uri, onUnplayable } = inputs();
    const { problem } = view.getState();
    const wasUnplayable = isUnplayable;
    isUnplayable = active && (problem === 'unavailable' || (problem !== null && isDamaged(uri)));
    if (isUnplayable && !wasUnplayable) onUnplayable?.();
  }

  function reportPause() {
    const { autoplay, isSelected, onPausedChange } = inputs();
    const { engine, pausedChrome, hasUserStarted } = view.getState();
    const isUnstarted = autoplay === false && !hasUserStarted;
    const wasPaused = isPaused;
    isPaused = isSelected !== false && engine !== null && (pausedChrome || isUnstarted);
    if (isPaused !== wasPaused) onPausedChange?.(isPaused);
  }

  /** Called whenever the stage or its props change. */
  return function report(): void {
    reportUnplayable();
    reportPause();
  };
}
