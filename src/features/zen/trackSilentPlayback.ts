import type { AudioEngine } from '@/core/media/types';

/** Tracks are expected to start within this time. */
const LOADING_TIME_MS = 3_000;

/** Reports whether music should be playing but is not heard, because it loads slowly or waits for the network. */
export function trackSilentPlayback(
  { getSnapshot, subscribe }: Pick<AudioEngine, 'getSnapshot' | 'subscribe'>,
  onChange: (isSilent: boolean) => void,
): () => void {
  let lastPositionSec: number | null = null;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function update() {
    const { status, positionSec } = getSnapshot();
    const shouldPlay = status === 'playing' || status === 'loading';
    if (shouldPlay && positionSec === lastPositionSec) return;
    lastPositionSec = shouldPlay ? positionSec : null;
    clearTimeout(timer);
    onChange(false);
    if (shouldPlay) timer = setTimeout(() => onChange(true), LOADING_TIME_MS);
  }

  update();
  const unsubscribe = subscribe(update);
  return () => {
    clearTimeout(timer);
    unsubscribe();
  };
}
