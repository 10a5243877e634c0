import type { AudioEngine } from '@/core/media/types';
import type { zenPreferencesStore } from './zenPreferencesStore';

type LastTrackStore = Pick<typeof zenPreferencesStore, 'storeLastTrack' | 'sendToAccount'>;

/**
 * Stores the track that was heard last. It is sent to the account only when the music stops, and not with every track
 * of a long night.
 */
export function storeLastPlayed(
  { getSnapshot, subscribe }: Pick<AudioEngine, 'getSnapshot' | 'subscribe'>,
  { storeLastTrack, sendToAccount }: LastTrackStore,
): () => void {
  let lastTrackId: string | null = null;
  let isUnsent = false;
  return subscribe(() => {
    const { status, track, positionSec } = getSnapshot();
    if (status === 'playing') {
      if (!track || positionSec === 0 || track.id === lastTrackId) return;
      lastTrackId = track.id;
      isUnsent = true;
      storeLastTrack(track.id);
    } else if (isUnsent && status !== 'loading') {
      isUnsent = false;
      sendToAccount();
    }
  });
}
