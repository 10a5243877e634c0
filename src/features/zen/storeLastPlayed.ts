import type { AudioEngine } from '@/core/media/types';
import type { zenPreferencesStore } from './zenPreferencesStore';

type Memory = Pick<typeof zenPreferencesStore, 'noteTrack' | 'tellAccount'>;

/** Remembers what was heard last. The account hears of it when the music stops, and not with each track of a night. */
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
