import { createStore } from 'zustand/vanilla';
import { type AudioPlatformPolicy, audioPlatformPolicy } from './audioPolicy';
import { mediaFocus } from './mediaFocus';
import { nextIndex, previousIndex } from './queueOrder';
import type {
  AppActivity,
  AudioBackend,
  AudioBackendPlayer,
  AudioEngine,
  AudioEngineSnapshot,
  AudioMode,
  AudioPlayerStatus,
  LockScreenMetadata,
  ZenTrack,
} from './types';

export interface AudioEngineOptions {
  backend: AudioBackend;
  /** Asked each time: may audio go on while the app is in the background? */
  backgroundGate: () => boolean;
  policy?: AudioPlatformPolicy;
}

const CONTROLS = { showSeekForward: true, showSeekBackward: true };
/** Further into a track than this, "previous" starts it again. */
const RESTART_AFTER_SEC = 3;

const INITIAL: AudioEngineSnapshot = {
  status: 'idle',
  track: null,
  queue: [],
  index: -1,
  positionSec: 0,
  durationSec: 0,
  volume: 1,
  backgroundEnabled: false,
  repeat: 'none',
  shuffle: false,
  lastError: null,
};

/** For calls whose failure changes nothing. */
function quietly(action: () => void) {
  try {
    action();
  } catch {}
}

export function createAudioEngine({
  backend,
  backgroundGate,
  policy = audioPlatformPolicy,
}: AudioEngineOptions): AudioEngine {
  const { getState: snapshot, setState: publish, subscribe } = createStore(() => INITIAL);

  let player: AudioBackendPlayer | null = null;
  let unsubscribePlayer = () => {};
  let unsubscribeStatus = () => {};
  /** Before it can sound again, a player at its end is set back, and one that failed gets its source anew. */
  let repair: 'rewind' | 'reload' | null = null;

  let wantsToPlay = false;
  /** The device has refused background playback; holds until the next queue. */
  let downgraded = false;
  let activity: AppActivity = 'active';
  let brand: { artist: string; artworkUrl?: string } = { artist: 'Quillspire' };
  let sleepAt: number | null = null;

  // Whatever waits compares the number it began with: a newer command, audio mode or track makes it stale.
  let command = 0;
  let modeChange = 0;
  let load = 0;

  const isGateOpen = () => !downgraded && backgroundGate() && policy.backgroundPlaybackReady();

  const audioMode = (background: boolean): AudioMode => ({
    playsInSilentMode: true,
    shouldPlayInBackground: background,
    interruptionMode: policy.interruptionMode(background),
  });

  function lockScreenMetadata(track: ZenTrack, withArtwork = true): LockScreenMetadata {
    const artworkUrl = [brand.artworkUrl, track.artworkUrl].find(
      (url) => withArtwork && url && policy.canLoadLockScreenArtwork(url),
    );
    return { title: track.title, artist: brand.artist, ...(artworkUrl ? { artworkUrl } : {}) };
  }

  const leaveLockScreen = () => quietly(() => player?.setActiveForLockScreen(false));

  function showOnLockScreen(target: AudioBackendPlayer, track: ZenTrack) {
    for (const withArtwork of [true, false]) {
      try {
        target.setActiveForLockScreen(true, lockScreenMetadata(track, withArtwork), CONTROLS);
        return;
      } catch {}
    }
    // Android stops audio in the background that has no notification.
    downgraded = true;
    modeChange += 1;
    publish({ backgroundEnabled: false });
    leaveLockScreen();
    backend.setAudioMode(audioMode(false)).catch(() => {});
  }

  /** False when something newer has taken over meanwhile. */
  async function applyAudioMode(forCommand: number): Promise<boolean> {
    if (forCommand !== command) return false;
    modeChange += 1;
    const thisChange = modeChange;
    const isCurrent = () => forCommand === command && thisChange === modeChange;
    const target = player;
    let background = isGateOpen();
    publish({ backgroundEnabled: background });
    try {
      await backend.setAudioMode(audioMode(background));
    } catch {
      if (!isCurrent()) return false;
      if (background) {
        downgraded = true;
        background = false;
        publish({ backgroundEnabled: false });
        await backend.setAudioMode(audioMode(false)).catch(() => {});
      }
    }
    if (!isCurrent()) return false;
    const { track } = snapshot();
    if (target && target === player) {
      if (background && track) showOnLockScreen(target, track);
      else leaveLockScreen();
    }
    return true;
  }

  function fail() {
    wantsToPlay = false;
    repair = 'reload';
    quietly(() => player?.pause());
    leaveLockScreen();
    mediaFocus.release('audio');
    publish({ status: 'error', lastError: 'audio-operation-failed' });
  }

  function obtainPlayer(): AudioBackendPlayer {
    if (player) return player;
    const created = backend.createPlayer();
    player = created;
    created.setVolume(1);
    publish({ volume: 1 });
    const subscriptions = [
      mediaFocus.subscribe('audio', (event) => {
        if (event === 'lost') engine.pause();
      }),
      policy.subscribeBecomingNoisy(engine.onAudioBecomingNoisy),
    ];
    unsubscribePlayer = () => {
      for (const unsubscribe of subscriptions) unsubscribe();
    };
    return created;
  }

  function onStatus(update: AudioPlayerStatus) {
    const before = snapshot();
    if (before.status === 'idle') return;
    if (update.error) return fail();

    let status = before.status;
    if (update.didJustFinish) status = 'ended';
    else if (update.playing) status = 'playing';
    else if (status === 'playing') status = 'paused';
    publish({
      status,
      positionSec: update.currentTime,
      durationSec: update.duration || before.durationSec,
    });

    if (update.didJustFinish) {
      repair = 'rewind';
      if (sleepAt === null || sleepAt > Date.now()) engine.next();
    } else if (wantsToPlay) {
      if (update.playing) mediaFocus.resumeFromSystem('audio');
      else if (before.status === 'playing') mediaFocus.suspendForSystem('audio');
    }
  }

  function loadTrack(track: ZenTrack, index: number) {
    const target = obtainPlayer();
    load += 1;
    const thisLoad = load;
    unsubscribeStatus();
    const subscription = target.addListener('playbackStatusUpdate', (update) => {
      if (thisLoad === load) onStatus(update);
    });
    unsubscribeStatus = () => subscription.remove();
    repair = null;
    publish({
      index,
      track,
      status: 'loading',
      positionSec: 0,
      durationSec: track.durationSec ?? 0,
      lastError: null,
    });
    target.replace(track.uri);
    if (isGateOpen()) showOnLockScreen(target, track);
    else leaveLockScreen();
  }

  function start() {
    obtainPlayer().play();
    wantsToPlay = true;
    publish({ status: 'playing', lastError: null });
  }

  function playIndex(index: number) {
    const track = snapshot().queue[index];
    if (!track) return;
    mediaFocus.request('audio');
    loadTrack(track, index);
    start();
  }

  function endQueue() {
    wantsToPlay = false;
    repair = 'rewind';
    quietly(() => player?.pause());
    leaveLockScreen();
    mediaFocus.release('audio');
    publish({ status: 'ended' });
  }

  /** Runs a command that may wait; its failure counts only while no newer command has come. */
  async function run(action: (isCurrent: () => boolean, thisCommand: number) => Promise<void> | void) {
    command += 1;
    const thisCommand = command;
    const isCurrent = () => thisCommand === command;
    try {
      await action(isCurrent, thisCommand);
    } catch {
      if (isCurrent()) fail();
    }
  }

  /** Without leave to play in the background, leaving the app pauses. */
  function pauseForForegroundOnly() {
    const { status } = snapshot();
    // Nothing sounds yet, but a command may still wait for its audio mode.
    if (!wantsToPlay && (status === 'idle' || status === 'ended' || status === 'error')) command += 1;
    else engine.pause();
  }

  const engine: AudioEngine = {
    getSnapshot: snapshot,
    subscribe,

    playQueue: (queue, index = 0) =>
      run(async (_, thisCommand) => {
        if (!queue[index]) throw new Error('invalid audio queue index');
        downgraded = false;
        publish({ queue, index: -1 });
        if (await applyAudioMode(thisCommand)) playIndex(index);
      }),

    async play() {
      if (!snapshot().track) return;
      await run(async (isCurrent, thisCommand) => {
        if (!(await applyAudioMode(thisCommand))) return;
        mediaFocus.request('audio');
        const { track, index } = snapshot();
        if (repair === 'reload' && track) loadTrack(track, index);
        if (repair === 'rewind') {
          await obtainPlayer().seekTo(0);
          if (!isCurrent()) return;
          repair = null;
          publish({ positionSec: 0 });
        }
        start();
      });
    },

    async pause() {
      command += 1;
      wantsToPlay = false;
      if (!player) return;
      try {
        player.pause();
      } catch {
        fail();
        return;
      }
      mediaFocus.release('audio');
      publish({ status: 'paused' });
    },

    toggle: () => (snapshot().status === 'playing' ? engine.pause() : engine.play()),

    async seekTo(seconds) {
      const target = player;
      if (!target) return;
      const thisCommand = command;
      const isCurrent = () => thisCommand === command && target === player;
      const positionSec = Math.max(0, seconds);
      try {
        await target.seekTo(positionSec);
        if (!isCurrent()) return;
        if (repair === 'rewind') repair = null;
        publish({ positionSec });
      } catch {
        if (isCurrent()) fail();
      }
    },

    next: () =>
      run(() => {
        const { queue, index, repeat, shuffle } = snapshot();
        if (queue.length === 0) return;
        const target = nextIndex({ index, length: queue.length, repeat, shuffle }, Math.random());
        if (target === null) endQueue();
        else playIndex(target);
      }),

    previous: () =>
      run(() => {
        const { queue, index, repeat, shuffle, positionSec } = snapshot();
        if (queue.length === 0) return;
        if (positionSec > RESTART_AFTER_SEC) return engine.seekTo(0);
        playIndex(previousIndex({ index, length: queue.length, repeat, shuffle }));
      }),

    setVolume(value) {
      if (!Number.isFinite(value)) return;
      const volume = Math.min(1, Math.max(0, value));
      try {
        player?.setVolume(volume);
        publish({ volume, lastError: null });
      } catch {
        fail();
      }
    },

    setRepeat: (repeat) => publish({ repeat }),
    setShuffle: (shuffle) => publish({ shuffle }),

    updateLockScreenMetadata(record) {
      brand = record;
      const { track, backgroundEnabled } = snapshot();
      if (track && backgroundEnabled) {
        quietly(() => player?.updateLockScreenMetadata(lockScreenMetadata(track)));
      }
    },

    scheduleSleepStop(at) {
      sleepAt = Number.isFinite(at) ? at : null;
    },

    async stop() {
      command += 1;
      load += 1;
      wantsToPlay = false;
      repair = null;
      downgraded = false;
      const stopped = player;
      if (stopped) {
        quietly(() => stopped.pause());
        leaveLockScreen();
        player = null;
        unsubscribeStatus();
        unsubscribeStatus = () => {};
        unsubscribePlayer();
        quietly(() => stopped.remove());
      }
      mediaFocus.release('audio');
      const { repeat, shuffle } = snapshot();
      publish({ ...INITIAL, repeat, shuffle });
    },

    async applyBackgroundGate() {
      if (activity === 'background' && !isGateOpen()) pauseForForegroundOnly();
      await applyAudioMode(command);
    },

    onAudioBecomingNoisy() {
      if (wantsToPlay || snapshot().status === 'playing') engine.pause();
    },

    onAppStateChange(state) {
      activity = state;
      if (state === 'background' && !isGateOpen()) pauseForForegroundOnly();
    },
  };

  return engine;
}
