import { useEffect, useState } from 'react';
import type { AudioEngine, RepeatMode, ZenTrack } from '@/core/media/types';
import { services, useAudioSnapshot } from '@/core/services';
import { ignoreNextTapHere } from '@/ui/press/ignoredTaps';
import { storeLastPlayed } from './storeLastPlayed';
import { trackSilentPlayback } from './trackSilentPlayback';
import { zenPreferencesStore } from './zenPreferencesStore';

const NEXT_REPEAT: Record<RepeatMode, RepeatMode> = { none: 'all', all: 'one', one: 'none' };

let observedAudio: AudioEngine | null = null;

const isSkipped = ({ id }: Pick<ZenTrack, 'id'>) =>
  zenPreferencesStore.current().skippedTrackIds.includes(id);

/**
 * `queue` has to include the tracks that the user has chosen to skip. The engine skips them when it gets there, so the
 * user can still change that choice during playback.
 */
async function playQueueFrom(queue: readonly ZenTrack[], index: number, wrapsAround = false) {
  if (queue.length === 0) return;
  const { audio } = services();
  if (observedAudio !== audio) storeLastPlayed(audio, zenPreferencesStore);
  observedAudio = audio;
  await audio.playQueue(queue, Math.min(Math.max(index, 0), queue.length - 1), { wrapsAround, isSkipped });
}

/** Starts with the track that was heard last, and continues from the first track after the end of the list. */
async function playAll(queue: readonly ZenTrack[]) {
  const { lastTrackId } = zenPreferencesStore.current();
  const isLast = (track: ZenTrack) => track.id === lastTrackId && !isSkipped(track);
  const last = queue.findIndex(isLast);
  await playQueueFrom(queue, last >= 0 ? last : queue.findIndex((track) => !isSkipped(track)), true);
}

async function shuffleAll(queue: readonly ZenTrack[]) {
  services().audio.setShuffle(true);
  const candidates = queue.flatMap((track, index) => (isSkipped(track) ? [] : [index]));
  await playQueueFrom(queue, candidates[Math.floor(Math.random() * candidates.length)] ?? 0);
}

/**
 * State and controls of the app's audio engine, for the meditation screens. The playback position is in
 * `useZenProgress`.
 */
export function useZenPlayer() {
  const { audio } = services();
  const status = useAudioSnapshot((snapshot) => snapshot.status);
  const track = useAudioSnapshot((snapshot) => snapshot.track);
  const repeat = useAudioSnapshot((snapshot) => snapshot.repeat);
  const shuffle = useAudioSnapshot((snapshot) => snapshot.shuffle);
  return {
    isPlaying: status === 'playing',
    isActive: status !== 'idle',
    currentTrackId: track?.id ?? null,
    currentTitle: track?.title ?? null,
    currentSubtitle: track?.subtitle ?? null,
    currentArtworkUrl: track?.artworkUrl ?? null,
    repeat,
    shuffle,
    playQueueFrom,
    playAll(queue: readonly ZenTrack[]) {
      ignoreNextTapHere();
      playAll(queue);
    },
    shuffleAll,
    toggle() {
      // The music may start late, and the button changes only then. A second tap meanwhile would stop it.
      ignoreNextTapHere();
      audio.toggle();
    },
    next: audio.next,
    previous: audio.previous,
    seekTo: audio.seekTo,
    cycleRepeat: () => audio.setRepeat(NEXT_REPEAT[repeat]),
    toggleShuffle: () => audio.setShuffle(!shuffle),
  };
}

/** Changes twice a second during playback, so use it only in the components that show it. */
export const useZenProgress = () => ({
  positionSec: useAudioSnapshot((snapshot) => snapshot.positionSec),
  durationSec: useAudioSnapshot((snapshot) => snapshot.durationSec),
});

/** Whether music should be playing but is not heard. */
export function useIsSilent(): boolean {
  const [isSilent, setIsSilent] = useState(false);
  useEffect(() => trackSilentPlayback(services().audio, setIsSilent), []);
  return isSilent;
}
