import type { AudioEngine } from '@/core/media/types';

/** Every track takes a moment to load. */
const MOMENT_MS = 3_000;

/** Says whether music is to play while none is heard: it is slow to load, or waits for a network. */
export function trackSilentPlayback(
  { getSnapshot, subscribe }: Pick<AudioEngine, 'getSnapshot' | 'subscribe'>,
  say: (isSilent: boolean) => void,
): () => void {
  let reachedSec: number | null = null;
  let moment: ReturnType<typeof setTimeout> | undefined;

  function look() {
    const { status, positionSec } = getSnapshot();
    const isWanted = status === 'playing' || status === 'loading';
    if (isWanted && positionSec === reachedSec) return;
    reachedSec = isWanted ? positionSec : null;
    clearTimeout(moment);
    say(false);
    if (isWanted) moment = setTimeout(() => say(true), MOMENT_MS);
  }

  look();
  const unsubscribe = subscribe(look);
  return () => {
    clearTimeout(moment);
    unsubscribe();
  };
}
