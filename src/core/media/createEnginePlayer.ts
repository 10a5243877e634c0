import { ignoreErrors } from './backgroundAudio';
import type { AudioBackendPlayer, AudioPlayerStatus } from './types';

interface EnginePlayerOptions {
  create(): AudioBackendPlayer;
  /** Called for each new player. Returns functions that end the subscriptions when the player is removed. */
  subscribe(): (() => void)[];
}

/** Holds the audio engine's only player, which exists from the first track until `remove` is called. */
export function createEnginePlayer({ create, subscribe }: EnginePlayerOptions) {
  let player: AudioBackendPlayer | null = null;
  let subscriptions: (() => void)[] = [];
  let stopReports = () => {};
  /** Incremented for each track, so that late reports about the previous one are ignored. */
  let load = 0;

  function get(): AudioBackendPlayer {
    if (player) return player;
    player = create();
    subscriptions = subscribe();
    return player;
  }

  return {
    get,
    /** The existing player, if any. */
    current: () => player,

    /** Loads a track. Returns a function that says whether it is still the loaded one. */
    load(uri: string, onStatus: (update: AudioPlayerStatus) => void): () => boolean {
      const target = get();
      load += 1;
      const thisLoad = load;
      const isLoaded = () => thisLoad === load;
      stopReports();
      const subscription = target.addListener('playbackStatusUpdate', (update) => {
        if (isLoaded()) onStatus(update);
      });
      stopReports = () => subscription.remove();
      target.replace(uri);
      return isLoaded;
    },

    remove(): void {
      const removed = player;
      player = null;
      load += 1;
      stopReports();
      stopReports = () => {};
      for (const unsubscribe of subscriptions) unsubscribe();
      subscriptions = [];
      if (removed) ignoreErrors(() => removed.remove());
    },
  };
}
