import type { RepeatMode, ZenTrack } from '@/core/media/types';
import { services, useAudioSnapshot } from '@/core/services';
import { zenPreferencesStore } from './zenPreferencesStore';

const NEXT_REPEAT: Record<RepeatMode, RepeatMode> = { none: 'all', all: 'one', one: 'none' };

async function playQueueFrom(queue: readonly ZenTrack[], index: number) {
  const start = Math.min(Math.max(index, 0), queue.length - 1);
  const track = queue[start];
  if (!track) return;
  await services().audio.playQueue(queue, start);
  await zenPreferencesStore.setLastTrack(track.id);
}

async function shuffleAll(queue: readonly ZenTrack[]) {
  services().audio.setShuffle(true);
  await playQueueFrom(queue, Math.floor(Math.random() * queue.length));
}

/** The app's one audio engine as the meditation screens see it. Where the track stands is `useZenProgress`. */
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
    shuffleAll,
    toggle: audio.toggle,
    next: audio.next,
    previous: audio.previous,
    seekTo: audio.seekTo,
    cycleRepeat: () => audio.setRepeat(NEXT_REPEAT[repeat]),
    toggleShuffle: () => audio.setShuffle(!shuffle),
  };
}

/** Changes twice a second while a track plays, so only what draws it should ask. */
export const useZenProgress = () => ({
  positionSec: useAudioSnapshot((snapshot) => snapshot.positionSec),
  durationSec: useAudioSnapshot((snapshot) => snapshot.durationSec),
});
