import { focusManager, onlineManager } from '@tanstack/react-query';
import { mediaFocus } from '@/core/media/mediaFocus';
import type { AudioEngine, ZenTrack } from '@/core/media/types';

/** Whoever has lain in silence for longer is not to be woken by music. */
export const LONGEST_SILENCE_MS = 60_000;
/** Two breaks that are closer than this are at the same place. */
const SAME_PLACE_SEC = 1;

/**
 * Closed eyes see no error, so a stream that breaks off is taken up again by itself: at once, but only once at each
 * place, and when the network returns. Not after the listener, another player or the sleep timer has had a say.
 */
export function takeUpBrokenStreams(audio: AudioEngine, hasSleptSince: (time: number) => boolean): void {
  let previous = audio.getSnapshot();
  let brokenAt: number | null = null;
  let lastPlace: { track: ZenTrack | null; positionSec: number } | null = null;

  function takeUp() {
    if (brokenAt === null || !onlineManager.isOnline()) return;
    const isWanted = Date.now() - brokenAt <= LONGEST_SILENCE_MS && !hasSleptSince(brokenAt);
    const mayPlay = audio.getSnapshot().backgroundEnabled || focusManager.isFocused();
    brokenAt = null;
    if (isWanted && mayPlay && mediaFocus.owner() === null) audio.play();
  }

  audio.subscribe(() => {
    const { status: before } = previous;
    previous = audio.getSnapshot();
    const { status, track, positionSec } = previous;
    if (status === before) return;
    const isBroken = status === 'error' && (before === 'playing' || before === 'loading');
    brokenAt = isBroken ? Date.now() : null;
    if (!isBroken) return;
    const isSamePlace =
      track === lastPlace?.track && Math.abs(positionSec - lastPlace.positionSec) < SAME_PLACE_SEC;
    lastPlace = { track, positionSec };
    if (!isSamePlace) takeUp();
  });
  onlineManager.subscribe(takeUp);
}
