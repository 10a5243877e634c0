import { createStore } from 'zustand/vanilla';

interface WantedVideo {
  /** The members-only video for which the user is signing in. It plays afterwards without another press. */
  archiveId: number | null;
}

/** Not part of the address: a reloaded page must not start to play by itself. */
export const signInToWatch = createStore<WantedVideo>(() => ({ archiveId: null }));
