import { onlineManager } from '@tanstack/react-query';
import { createStore } from 'zustand/vanilla';
import { type AudioPlatformPolicy, audioPlatformPolicy } from './audioPolicy';
import { createBackgroundAudio, quietly } from './backgroundAudio';
import { createNextTrackLoader } from './createNextTrackLoader';
import { createPlaybackRetry } from './createPlaybackRetry';
import { mediaFocus, mediaFocusStore } from './mediaFocus';
import type { MusicCache } from './musicCache';
import type {
  AppActivity,
  AudioBackend,
  AudioBackendPlayer,
  AudioEngine,
  AudioEngineSnapshot,
  AudioPlayerStatus,
} from './types';

export interface AudioEngineOptions {
  backend: AudioBackend;
  /** Asked each time: may audio go on while the app is in the background? */
  backgroundGate: () => boolean;
  policy?: AudioPlatformPolicy;
  /** Without it everything is played from the network. */
  cache?: MusicCache;
}

/** Further into a track than this, "previous" starts it again. */
const RESTART_AFTER_SEC = 3;
/** A player that was told to pause may still report for this long that it plays, or that it has come to its end. */
const LATE_REPORT_MS = 1_000;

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

export function createAudioEngine({
  backend,
  backgroundGate,
  policy = audioPlatformPolicy,
  cache,
}: AudioEngineOptions): AudioEngine {
  const { getState: snapshot, setState: publish, subscribe } = createStore(() => INITIAL);

  let player: AudioBackendPlayer | null = null;
  let unsubscribePlayer = () => {};
  let unsubscribeStatus = () => {};
  /** Before it can sound again, a player at its end is set back, and one that failed gets its source anew. */
  let repair: 'rewind' | 'reload' | null = null;

  const upNext = createNextTrackLoader(snapshot, cache);
  /** The queue has run to its end, or has not begun. What plays next is its first track. */
  let isRoundOver = false;

  let wantsToPlay = false;
  let activity: AppActivity = 'active';
  let sleepAt: number | null = null;

  /** What broke while it was paused has been loaded anew. It is done once, and again after it has played. */
  let isOnStandby = false;

  /** When the engine itself last stopped the player; 0 since it has started again. */
  let stoppedAt = 0;

  /** Where the loaded track began. */
  let startedAtSec = 0;

  /** Somebody has told the player to play what is loaded. */
  let isStarted = false;

  // Whatever waits compares the number it began with: a newer command or track makes it stale.
  let command = 0;
  let load = 0;

  const background = createBackgroundAudio({
    backend,
    backgroundGate,
    policy,
    current: () => ({ player, track: snapshot().track }),
    onChange: (backgroundEnabled) => publish({ backgroundEnabled }),
  });

  function fail() {
    perseverance.settle();
    wantsToPlay = false;
    repair = 'reload';
    quietly(() => player?.pause());
    background.leaveLockScreen();
    mediaFocus.release('audio');
    publish({ status: 'error', lastError: 'audio-operation-failed' });
  }

  const isAwake = () => sleepAt === null || sleepAt > Date.now();

  const perseverance = createPlaybackRetry({
    queueLength: upNext.count,
    hasOtherOnDevice: upNext.hasOtherOnDevice,
    tryAgain: () => resume(overcome, 'playOn'),
    playNextTrack: () => passOver(),
    giveUp: fail,
    isWanted: isAwake,
    isResting: () => activity === 'background' && !policy.timersRunInBackground,
  });

  /**
   * All the while it counts as playing, so that it can be paused, and the phone lets it go on. The player is not paused
   * either: the lock screen would offer to play.
   */
  function overcome() {
    repair = 'reload';
    perseverance.onFailure();
  }

  /** Somebody has paused the player without asking the engine. Only they start it again. */
  function acceptPause() {
    command += 1;
    perseverance.settle();
    wantsToPlay = false;
    // What loads from now on is not on its way to being heard.
    quietly(() => player?.pause());
    mediaFocus.suspendForSystem('audio');
    publish({ status: 'paused' });
    if (repair === 'reload') standBy();
  }

  /** The lock screen and the phone start the player itself, which must have something to play. */
  function standBy() {
    const { index, positionSec } = snapshot();
    if (isOnStandby) return;
    isOnStandby = true;
    loadTrack(index, positionSec);
    publish({ status: 'paused' });
    if (positionSec > 0) player?.seekTo(positionSec).catch(() => {});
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
      mediaFocusStore.subscribe(({ owner }) => {
        if (owner && owner !== 'audio') background.leaveLockScreen();
      }),
      policy.subscribeBecomingNoisy(engine.onAudioBecomingNoisy),
      onlineManager.subscribe((isOnline) => {
        if (isOnline) perseverance.hurry();
      }),
    ];
    unsubscribePlayer = () => {
      for (const unsubscribe of subscriptions) unsubscribe();
    };
    return created;
  }

  function onStatus(update: AudioPlayerStatus) {
    const before = snapshot();
    if (before.status === 'idle') return;
    // Another queue is on its way. How the track before it ends does not matter any more.
    if (before.index < 0 && (update.error || update.didJustFinish)) return;
    if (update.error) {
      const isNews = repair !== 'reload';
      repair = 'reload';
      const track = before.queue[before.index];
      if (track) cache?.forget(track);
      if (wantsToPlay && isNews) overcome();
      else if (before.status === 'paused') standBy();
      return;
    }
    // It has loaded before its place was found. That nothing plays yet is nobody's pause, and its beginning not the place.
    if (wantsToPlay && !isStarted) return;
    if (!wantsToPlay && update.playing) {
      // `performance.now()` would stop while the phone sleeps. If the clock was set back, the pause counts as long ago.
      const stoppedForMs = Date.now() - stoppedAt;
      if (stoppedForMs >= 0 && stoppedForMs < LATE_REPORT_MS) return;
      if (repair === 'reload') {
        engine.play();
        return;
      }
      // The lock screen can start a player again without asking the engine. A voice note may have left another mode.
      wantsToPlay = true;
      isStarted = true;
      mediaFocus.request('audio');
      engine.applyBackgroundGate();
    }
    if (update.playing && update.currentTime > startedAtSec + 1) perseverance.settle();
    if (update.paused && wantsToPlay) return acceptPause();
    // A player that has failed does not know where it was.
    if (repair === 'reload' && !update.playing) return;

    let { status } = before;
    if (update.didJustFinish) status = 'ended';
    else if (update.playing) status = 'playing';
    publish({
      status,
      positionSec: update.currentTime,
      durationSec: update.duration || before.durationSec,
    });

    if (update.didJustFinish) {
      repair = 'rewind';
      if (wantsToPlay && isAwake()) playNext(overcome);
      return;
    }
    if (!update.playing) return;
    repair = null;
    // The next track is brought to the device meanwhile, unless the listener will be asleep by then.
    const endsAt = Date.now() + (update.duration - update.currentTime) * 1000;
    if (update.currentTime > update.duration / 2 && (sleepAt ?? endsAt) >= endsAt) upNext.prepare();
  }

  function loadTrack(index: number, fromSec = 0) {
    const track = snapshot().queue[index];
    if (!track) return;
    const target = obtainPlayer();
    load += 1;
    const thisLoad = load;
    unsubscribeStatus();
    const subscription = target.addListener('playbackStatusUpdate', (update) => {
      if (thisLoad === load) onStatus(update);
    });
    unsubscribeStatus = () => subscription.remove();
    repair = null;
    isStarted = false;
    isRoundOver = false;
    upNext.forget();
    startedAtSec = fromSec;
    publish({
      index,
      track: cache ? { ...track, artworkUrl: null } : track,
      status: 'loading',
      positionSec: fromSec,
      durationSec: track.durationSec ?? 0,
      lastError: null,
    });
    target.replace(cache?.soundOf(track) ?? track.uri);
    cache?.coverOf(track).then((artworkUrl) => {
      if (thisLoad !== load) return;
      publish({ track: { ...track, artworkUrl } });
      background.updateLockScreen();
    });
  }

  type Way = 'play' | 'playOn';

  function start(way: Way = 'play') {
    const target = obtainPlayer();
    background.enterLockScreen();
    target[way]();
    wantsToPlay = true;
    isStarted = true;
    isOnStandby = false;
    stoppedAt = 0;
    publish({ status: 'playing', lastError: null });
  }

  function playIndex(index: number, way?: Way) {
    if (!snapshot().queue[index]) return;
    mediaFocus.request('audio');
    loadTrack(index);
    start(way);
  }

  function endQueue() {
    wantsToPlay = false;
    stoppedAt = Date.now();
    repair ??= 'rewind';
    isRoundOver = true;
    quietly(() => player?.pause());
    background.leaveLockScreen();
    mediaFocus.release('audio');
    publish({ status: 'ended' });
  }

  /** Runs a command that may wait; its failure counts only while no newer command has come. */
  async function run(action: (isCurrent: () => boolean) => Promise<void> | void, onFailure = fail) {
    command += 1;
    const thisCommand = command;
    const isCurrent = () => thisCommand === command;
    try {
      await action(isCurrent);
    } catch {
      if (isCurrent()) onFailure();
    }
  }

  /** Plays the current track, from where it stands. */
  const resume = (onFailure = overcome, way?: Way) =>
    run(async (isCurrent) => {
      if (!(await background.applyMode(isCurrent))) return;
      if (isRoundOver) return playIndex(upNext.restart());
      mediaFocus.request('audio');
      const { index, status, positionSec: reachedSec } = snapshot();
      const positionSec = status === 'ended' ? 0 : reachedSec;
      if (repair === 'reload') {
        wantsToPlay = true;
        loadTrack(index, positionSec);
        if (positionSec > 0) await obtainPlayer().seekTo(positionSec);
        if (!isCurrent()) return;
      }
      if (repair === 'rewind') {
        await obtainPlayer().seekTo(0);
        if (!isCurrent()) return;
        repair = null;
        publish({ positionSec: 0 });
      }
      start(way);
    }, onFailure);

  const passOver = () =>
    run(async (isCurrent) => {
      if (!(await background.applyMode(isCurrent))) return;
      playIndex(upNext.afterFailure(), 'playOn');
    }, overcome);

  const playNext = (onFailure: () => void) =>
    run(() => {
      if (snapshot().queue.length === 0) return;
      const target = upNext.next();
      if (target === null) endQueue();
      else playIndex(target);
    }, onFailure);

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

    playQueue: (queue, index = 0, options?) =>
      run(async (isCurrent) => {
        perseverance.settle();
        if (!queue[index]) throw new Error('invalid audio queue index');
        background.forgetRefusal();
        upNext.begin(index, options);
        publish({ queue, index: -1 });
        isRoundOver = true;
        await cache?.load();
        if (await background.applyMode(isCurrent)) playIndex(index);
      }),

    async play() {
      if (!snapshot().track) return;
      perseverance.settle();
      await resume(fail);
    },

    async pause() {
      command += 1;
      perseverance.settle();
      wantsToPlay = false;
      stoppedAt = Date.now();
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
        isRoundOver = false;
        publish({ positionSec });
      } catch {
        if (isCurrent()) fail();
      }
    },

    next() {
      perseverance.settle();
      return playNext(fail);
    },

    previous() {
      const { queue, positionSec } = snapshot();
      // What is being loaded again plays on from there.
      if (positionSec > RESTART_AFTER_SEC) return engine.seekTo(0);
      return run(() => {
        if (queue.length === 0) return;
        perseverance.settle();
        playIndex(upNext.previous());
      });
    },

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

    setRepeat(repeat) {
      upNext.forget();
      publish({ repeat });
    },
    setShuffle(shuffle) {
      upNext.forget();
      publish({ shuffle });
    },

    updateLockScreenMetadata: (record) => background.setBrand(record, snapshot().backgroundEnabled),

    scheduleSleepStop(at) {
      sleepAt = Number.isFinite(at) ? at : null;
    },

    async stop() {
      command += 1;
      load += 1;
      perseverance.settle();
      wantsToPlay = false;
      repair = null;
      background.forgetRefusal();
      const stopped = player;
      if (stopped) {
        quietly(() => stopped.pause());
        background.leaveLockScreen();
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
      if (activity === 'background' && !background.isAllowed()) pauseForForegroundOnly();
      const thisCommand = command;
      if (await background.applyMode(() => thisCommand === command)) background.updateLockScreen();
    },

    onAudioBecomingNoisy() {
      if (wantsToPlay || snapshot().status === 'playing') engine.pause();
    },

    onAppStateChange(state) {
      activity = state;
      if (state === 'background' && !background.isAllowed()) pauseForForegroundOnly();
      // A timer that stands still would not come before the listener does.
      if (state === 'background' && !policy.timersRunInBackground) perseverance.hurry();
    },
  };

  return engine;
}
