import type { AppStateStatus } from 'react-native';

export interface StageWishes {
  active: boolean;
  preload?: boolean;
  preloadForContinuity?: boolean;
}

export interface StageSurroundings {
  appState: AppStateStatus;
  /** Whether playback may go on while the app is in the background. */
  backgroundReady: boolean;
  /** For one frame after the app has come back, the old player's surface goes and the new one's is not there yet. */
  isDetaching: boolean;
}

/** Whether the stage may play, and whether it may have a player at all. */
export function stageConditions(
  { active, preload, preloadForContinuity }: StageWishes,
  { appState, backgroundReady, isDetaching }: StageSurroundings,
): { isAllowed: boolean; isMountable: boolean } {
  const isForeground = appState !== 'background' && appState !== 'inactive';
  const isPreloading = preload && (isForeground || (preloadForContinuity && backgroundReady));
  return {
    isAllowed: active && (appState === 'active' || backgroundReady),
    isMountable: (isForeground || backgroundReady) && !isDetaching && Boolean(active || isPreloading),
  };
}
