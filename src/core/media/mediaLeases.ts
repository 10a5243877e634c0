import { type MediaFocusOwner, mediaFocus } from './mediaFocus';

export interface MediaLease {
  isCurrent(): boolean;
  /** Gives the focus up, unless a newer lease has taken it. */
  release(): void;
}

export interface VideoPlaybackLease extends MediaLease {
  suspendForSystem(): void;
  resumeFromSystem(): void;
}

interface Holder {
  pauseOwner: () => void;
  unsubscribe: () => void;
}

/** One holder at a time: a new lease pauses the one before it, and so does every other owner of the focus. */
function createLeaseSlot(owner: MediaFocusOwner) {
  let current: Holder | null = null;

  return (pauseOwner: () => void): MediaLease => {
    const previous = current;
    const holder: Holder = { pauseOwner, unsubscribe: () => {} };
    current = holder;
    previous?.pauseOwner();
    previous?.unsubscribe();

    holder.unsubscribe = mediaFocus.subscribe(owner, (event) => {
      if (event !== 'lost' || current !== holder) return;
      current = null;
      holder.unsubscribe();
      pauseOwner();
    });
    mediaFocus.request(owner);

    return {
      isCurrent: () => current === holder,
      release() {
        if (current !== holder) return;
        current = null;
        holder.unsubscribe();
        mediaFocus.release(owner);
      },
    };
  };
}

const takeVideoLease = createLeaseSlot('video');

export const videoEnginePort = {
  /** Taken each time a video starts to play; `pauseOwner` pauses it when somebody else does. */
  acquireFocus(pauseOwner: () => void): VideoPlaybackLease {
    const lease = takeVideoLease(pauseOwner);
    return {
      ...lease,
      suspendForSystem() {
        if (lease.isCurrent()) mediaFocus.suspendForSystem('video');
      },
      resumeFromSystem() {
        if (lease.isCurrent()) mediaFocus.resumeFromSystem('video');
      },
    };
  },
};

/** For every play of a message's audio and every voice recording. */
export const acquireMessageAudioFocus = createLeaseSlot('message-audio');
