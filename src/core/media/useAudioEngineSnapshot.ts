import { useSyncExternalStore } from 'react';
import type { AudioEngine, AudioEngineSnapshot } from './types';

/** Select single fields: the component renders whenever the selected value changes. */
export function useAudioEngineSnapshot<T>(
  engine: AudioEngine,
  selector: (snapshot: AudioEngineSnapshot) => T,
): T {
  const select = () => selector(engine.getSnapshot());
  return useSyncExternalStore(engine.subscribe, select, select);
}
