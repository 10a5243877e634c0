import { createStore } from 'zustand/vanilla';

/** The poster that is shown first when the app opens with the feed. */
interface StartVideo {
  /** Whether the cache is still being searched for a poster. */
  isAwaited: boolean;
  /** Null if there is none, and after the feed has appeared. */
  posterUri: string | null;
}

export const startVideoStore = createStore<StartVideo>(() => ({ isAwaited: false, posterUri: null }));

export const waitForStartVideo = () => startVideoStore.setState({ isAwaited: true });

/** Only the first call has an effect. When the start is retried, the poster is no longer needed. */
export const setStartVideo = (posterUri: string | null) =>
  startVideoStore.setState((current) => (current.isAwaited ? { isAwaited: false, posterUri } : current));

export const finishStart = () => startVideoStore.setState({ posterUri: null });
