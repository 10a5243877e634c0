import type { StagePlayer } from './stagePlayer';

/** Calls `onStall` when a player takes too long to load. */
export function createLoadingWatch(onStall: (player: StagePlayer) => void) {
  let watched: StagePlayer | null = null;
  let timer: ReturnType<typeof setTimeout> | undefined;

  return {
    /** Called whenever the stage changes, with null when no player is loading. */
    watch(player: StagePlayer | null, limitMs: number): void {
      if (player === watched) return;
      clearTimeout(timer);
      watched = player;
      if (player) timer = setTimeout(() => onStall(player), limitMs);
    },
    stop: () => clearTimeout(timer),
  };
}
