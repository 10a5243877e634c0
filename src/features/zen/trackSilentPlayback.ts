import type { AudioEngine } from '@/core/media/types';

/** Every track needs a moment to load. */
const MOMENT_MS = 3_000;

/** Reports whether music should be playing but is not heard, because it loads slowly or waits for the network. */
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
