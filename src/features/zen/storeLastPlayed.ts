import type { AudioEngine } from '@/core/media/types';
import type { zenPreferencesStore } from './zenPreferencesStore';

type Memory = Pick<typeof zenPreferencesStore, 'noteTrack' | 'tellAccount'>;

/**
 * Stores the track that was heard last. It is sent to the account only when the music stops, and not with every track
 * of a long night.
 */
export function storeLastPlayed(
  { getSnapshot, subscribe }: Pick<AudioEngine, 'getSnapshot' | 'subscribe'>,
  { noteTrack, tellAccount }: Memory,
): () => void {
  let heardId: string | null = null;
  let isNews = false;
  return subscribe(() => {
    const { status, track, positionSec } = getSnapshot();
    if (status === 'playing') {
      if (!track || positionSec === 0 || track.id === heardId) return;
      heardId = track.id;
      isNews = true;
      noteTrack(track.id);
    } else if (isNews && status !== 'loading') {
      isNews = false;
      tellAccount();
    }
  });
}
