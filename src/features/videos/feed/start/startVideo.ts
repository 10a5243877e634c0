import { createStore } from 'zustand/vanilla';

/** The picture that an app which opens with the feed shows before anything else. */
interface Opening {
  /** Whether the device may still say that there is one. */
  isAwaited: boolean;
  /** The picture to begin with; null once the feed itself is there. */
  posterUri: string | null;
}

export const openingStore = createStore<Opening>(() => ({ isAwaited: false, posterUri: null }));

export const waitForStartVideo = () => openingStore.setState({ isAwaited: true });

/** Counts once: a start that is tried again has nothing to open any more. */
export const setStartVideo = (posterUri: string | null) =>
  openingStore.setState((opening) => (opening.isAwaited ? { isAwaited: false, posterUri } : opening));

export const finishStart = () => openingStore.setState({ posterUri: null });
