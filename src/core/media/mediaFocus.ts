import { createStore } from 'zustand/vanilla';

export type MediaFocusOwner = 'video' | 'audio' | 'message-audio';
export type MediaFocusEvent = 'lost' | 'released' | 'suspended' | 'resumed';
type FocusListener = (event: MediaFocusEvent) => void;

interface MediaFocusState {
  owner: MediaFocusOwner | null;
  /** A video has interrupted the meditation music. The app can offer to continue it. */
  audioInterruptedByVideo: boolean;
  /** The owner that the system has paused for a while, for example during a call. */
  systemSuspendedOwner: MediaFocusOwner | null;
}

const initialState: MediaFocusState = {
  owner: null,
  audioInterruptedByVideo: false,
  systemSuspendedOwner: null,
};

export const mediaFocusStore = createStore<MediaFocusState>()(() => initialState);

const listeners: Record<MediaFocusOwner, Set<FocusListener>> = {
  video: new Set(),
  audio: new Set(),
  'message-audio': new Set(),
};
const OWNERS = Object.keys(listeners) as MediaFocusOwner[];

const notify = (owner: MediaFocusOwner, event: MediaFocusEvent) => {
  for (const listener of [...listeners[owner]]) listener(event);
};

const notifyOthers = (owner: MediaFocusOwner, event: MediaFocusEvent) => {
  for (const other of OWNERS) if (other !== owner) notify(other, event);
};

/** Decides what may play sound. The newest request wins, and the previous owner is told to pause itself. */
export const mediaFocus = {
  request(owner: MediaFocusOwner): void {
    const { owner: previous, audioInterruptedByVideo } = mediaFocusStore.getState();
    if (previous === owner) {
      mediaFocus.resumeFromSystem(owner);
      return;
    }
    if (previous) notify(previous, 'lost');
    // Set after the listeners have run: on "lost", they may release their own focus.
    mediaFocusStore.setState({
      owner,
      // An earlier video may have interrupted the music.
      audioInterruptedByVideo:
        owner === 'video' && (previous === 'audio' || (previous === null && audioInterruptedByVideo)),
      systemSuspendedOwner: null,
    });
  },

  release(owner: MediaFocusOwner): void {
    const state = mediaFocusStore.getState();
    if (state.owner !== owner) return;
    mediaFocusStore.setState({
      owner: null,
      audioInterruptedByVideo: owner === 'video' && state.audioInterruptedByVideo,
      systemSuspendedOwner: null,
    });
    notifyOthers(owner, 'released');
  },

  suspendForSystem(owner: MediaFocusOwner): void {
    const state = mediaFocusStore.getState();
    if (state.owner !== owner || state.systemSuspendedOwner === owner) return;
    mediaFocusStore.setState({ systemSuspendedOwner: owner });
    notifyOthers(owner, 'suspended');
  },

  resumeFromSystem(owner: MediaFocusOwner): void {
    if (!mediaFocus.isSystemSuspended(owner)) return;
    mediaFocusStore.setState({ systemSuspendedOwner: null });
    notifyOthers(owner, 'resumed');
  },

  isSystemSuspended: (owner: MediaFocusOwner): boolean =>
    mediaFocusStore.getState().systemSuspendedOwner === owner,

  subscribe(owner: MediaFocusOwner, listener: FocusListener): () => void {
    listeners[owner].add(listener);
    return () => {
      listeners[owner].delete(listener);
    };
  },

  owner: (): MediaFocusOwner | null => mediaFocusStore.getState().owner,

  /** Returns true only once for each interruption. */
  consumeAudioInterrupted(): boolean {
    const { audioInterruptedByVideo } = mediaFocusStore.getState();
    if (audioInterruptedByVideo) mediaFocusStore.setState({ audioInterruptedByVideo: false });
    return audioInterruptedByVideo;
  },
};
