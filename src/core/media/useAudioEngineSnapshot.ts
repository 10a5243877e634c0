import { useSyncExternalStore } from 'react';
import type { AudioEngine, AudioEngineSnapshot } from './types';

/** Draws again only when the selected value changes, so select single fields. */
export function useAudioEngineSnapshot<T>(
  engine: AudioEngine,
  selector: (snapshot: AudioEngineSnapshot) => T,
): T {
  const select = () => selector(engine.getSnapshot());
  return useSyncExternalStore(engine.subscribe, select, select);
}
