import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';

export type MediaFocusOwner = 'video' | 'audio' | 'message-audio';
export type MediaFocusEvent = 'lost' | 'released' | 'suspended' | 'resumed';
type FocusListener = (event: MediaFocusEvent) => void;

interface MediaFocusState {
  owner: MediaFocusOwner | null;
  /** A video took over from the meditation audio, which can be offered again. */
  audioInterruptedByVideo: boolean;
  /** The owner whose playback the system has paused for a while. */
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

const tell = (owner: MediaFocusOwner, event: MediaFocusEvent) => {
  for (const listener of [...listeners[owner]]) listener(event);
};

const tellOthers = (owner: MediaFocusOwner, event: MediaFocusEvent) => {
  for (const other of OWNERS) if (other !== owner) tell(other, event);
};

/** Decides who may make sound. The newest request wins; whoever loses is told and pauses itself. */
export const mediaFocus = {
  request(owner: MediaFocusOwner): void {
    const { owner: previous, audioInterruptedByVideo } = mediaFocusStore.getState();
    if (previous === owner) {
      mediaFocus.resumeFromSystem(owner);
      return;
    }
    if (previous) tell(previous, 'lost');
    // Written last: a listener that gives up its own focus on "lost" cannot undo the hand-over.
    mediaFocusStore.setState({
      owner,
      // Also by the video before this one.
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
    tellOthers(owner, 'released');
  },

  suspendForSystem(owner: MediaFocusOwner): void {
    const state = mediaFocusStore.getState();
    if (state.owner !== owner || state.systemSuspendedOwner === owner) return;
    mediaFocusStore.setState({ systemSuspendedOwner: owner });
    tellOthers(owner, 'suspended');
  },

  resumeFromSystem(owner: MediaFocusOwner): void {
    if (!mediaFocus.isSystemSuspended(owner)) return;
    mediaFocusStore.setState({ systemSuspendedOwner: null });
    tellOthers(owner, 'resumed');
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

  /** Answers once for each interruption. */
  consumeAudioInterrupted(): boolean {
    const { audioInterruptedByVideo } = mediaFocusStore.getState();
    if (audioInterruptedByVideo) mediaFocusStore.setState({ audioInterruptedByVideo: false });
    return audioInterruptedByVideo;
  },
};

export const useMediaFocusOwner = (): MediaFocusOwner | null =>
  useStore(mediaFocusStore, (state) => state.owner);
