import type { StoreApi } from 'zustand/vanilla';
import { backgroundTimers } from '@/core/backgroundTimers';
import { isPlayerFor, type PlayerKey, type StagePlayer } from './stagePlayer';
import type { StageView } from './stageView';
import type { VideoEngine } from './videoEngine';

/** The standby player starts this far ahead, so that it has time to load before the current one gets there. */
const LEAD_SEC = 3;

interface StandbyOptions {
  view: StoreApi<StageView>;
  createPlayer(key: PlayerKey): StagePlayer;
  /** Called when the player has loaded and the current one has reached its position. */
  onReady(player: StagePlayer): void;
  /** Called with a player that is no longer needed. */
  release(engine: VideoEngine): void;
}

/**
 * Loads the same content from a new address, so that it can replace the current player without an interruption. If it
 * fails, the current player simply goes on.
 */
export function createStandbyPlayer({ view, createPlayer, onReady, release }: StandbyOptions) {
  let standby: StagePlayer | null = null;
  let switchTimer: ReturnType<typeof setTimeout> | undefined;

  function detach(player: StagePlayer) {
    backgroundTimers.clearTimeout(switchTimer);
    switchTimer = undefined;
    for (const listener of player.listeners) listener.remove();
    standby = null;
    view.setState({ standby: null });
  }

  function discard() {
    if (!standby) return;
    release(standby.engine);
    detach(standby);
  }

  return {
    discard,

    prepare(key: PlayerKey, current: VideoEngine): void {
      if (standby && isPlayerFor(standby, key)) return;
      discard();
      const player = createPlayer(key);
      const beginsAt = current.position() + (current.isPlaying() ? LEAD_SEC : 0);
      player.engine.seek(beginsAt);
      player.listeners = [
        player.engine.addListener('statusChange', ({ status }) => {
          if (status !== 'readyToPlay' || switchTimer) return;
          const waitSec = Math.max(0, beginsAt - current.position());
          switchTimer = backgroundTimers.setTimeout(() => {
            detach(player);
            onReady(player);
          }, waitSec * 1000);
        }),
      ];
      standby = player;
      view.setState({ standby: player.engine });
    },
  };
}
