import type { StoreApi } from 'zustand/vanilla';
import { type VideoPlaybackLease, videoEnginePort } from '@/core/media/mediaLeases';
import { applyVideoAudioSession } from '@/core/media/videoAudioSession';
import { buildNowPlayingMetadata, readNowPlayingSleepEndsAt } from '@/features/playback/nowPlaying';
import { brandArtworkUri } from '@/features/playback/nowPlaying/brandArtwork';
import { clampSeekPosition } from '../seek/seekControl';
import { farewells } from './farewells';
import { joinSleepTimer } from './joinSleepTimer';
import type { StageView } from './stageView';
import type { VideoEngine } from './videoEngine';
import type { VideoStageProps } from './videoStageProps';

/**
 * Why the player stops, noted before it is paused. Every stop that is none of the stage's own is the system's: another
 * one took the sound, the video is over, headphones were pulled out.
 */
type VideoPauseReason = 'user' | 'system' | 'lifecycle';

/** A player this close to where it should begin is left alone: a seek would cost it the picture that it has ready. */
const CLOSE_ENOUGH_SEC = 0.25;

/** By then a phone shows a player that has begun. */
const SHOWN_AFTER_MS = 1_000;

interface PlaybackOptions {
  view: StoreApi<StageView>;
  inputs(): VideoStageProps;
  backgroundReady(): boolean;
  isInBackground(): boolean;
  /** Makes a new player in place of the current one, unless too many were made. */
  rebuild(): boolean;
}

/** Plays, pauses and seeks the stage's player, and keeps the others who make sound informed. */
export function createPlayback({ view, inputs, backgroundReady, isInBackground, rebuild }: PlaybackOptions) {
  let engine: VideoEngine | null = null;
  let isAllowed = false;
  /** Whether a player could already play since the stage was last allowed to. */
  let wasAllowed = false;
  let pauseReason: VideoPauseReason = 'system';
  let lease: VideoPlaybackLease | null = null;
  /** Playback waits for the viewer, or for whom else has stopped it. */
  let isHeld = false;
  /** The viewer asked for a player that is yet to come. */
  let isAwaited = false;
  /** The sleep timer ran out while the player was still to come. */
  let isAsleep = false;
  let isReturning = false;
  let reloadsOnPlay = false;
  let hasEnded = false;
  let beganAt = 0;
  /** The player said that it has stopped, but perhaps only because it loads. */
  let mayHaveStopped = false;
  let leaveSleepTimer = () => {};

  const position = () => view.getState().positionSec;
  const callerStart = () => inputs().getStartAtSec?.() ?? inputs().startAtSec ?? 0;

  function sleepEndsAt(): number | null {
    const { nowPlayingSleepEndsAt } = inputs();
    return nowPlayingSleepEndsAt === undefined ? readNowPlayingSleepEndsAt() : nowPlayingSleepEndsAt;
  }

  const metadata = (deadline = sleepEndsAt()) =>
    buildNowPlayingMetadata({
      title: inputs().title,
      artworkUri: brandArtworkUri(),
      sleepEndsAt: deadline,
    });

  function releaseLease() {
    lease?.release();
    lease = null;
  }

  function takeLease(holder: VideoEngine) {
    releaseLease();
    lease = videoEnginePort.acquireFocus(() => {
      // What is over stays as it is there, until the next video is shown.
      if (!(hasEnded && isInBackground())) holder.pause();
    });
  }

  /** A player that is still to come begins there. */
  function seek(target: VideoEngine | null, sec: number) {
    hasEnded = false;
    target?.seek(sec);
    view.setState({ positionSec: sec });
  }

  function start(target: VideoEngine) {
    takeLease(target);
    // A player at its end would stay there.
    if (hasEnded) seek(target, 0);
    view.setState({ playing: true, pausedChrome: false });
    target.play();
  }

  function pause(target: VideoEngine, reason: VideoPauseReason) {
    pauseReason = reason;
    target.pause();
    view.setState({ playing: false });
  }

  function pauseForViewer(target: VideoEngine) {
    isHeld = true;
    pause(target, 'user');
    view.setState({ pausedChrome: true });
    releaseLease();
    inputs().onProgress?.(position(), target.duration(), 'pause');
  }

  /** The viewer wants to see the video, now or as soon as there is a player for it. */
  function letPlay() {
    isHeld = false;
    isAsleep = false;
    isAwaited = engine === null;
    view.setState({ pausedChrome: false, hasUserStarted: true });
    inputs().onUserPlay?.();
  }

  function activate(target: VideoEngine) {
    beganAt = Date.now();
    applyVideoAudioSession(target.player, { background: backgroundReady() });
    target.reportTime(true);
    if (!wasAllowed) {
      const startAt = callerStart();
      if (startAt > 0 && Math.abs(startAt - position()) > CLOSE_ENOUGH_SEC) seek(target, startAt);
      isHeld = inputs().autoplay === false && !isAwaited;
    }
    isAwaited = false;
    if (isAsleep) isHeld = true;
    isAsleep = false;
    if (isReturning) {
      isReturning = false;
      reloadsOnPlay = true;
      isHeld = true;
      view.setState({ pausedChrome: true });
    }
    if (isHeld) pause(target, 'lifecycle');
    else start(target);
  }

  function deactivate(target: VideoEngine) {
    isHeld = false;
    rest(target);
    if (!wasAllowed) return;
    const positionSec = target.position();
    view.setState({ positionSec });
    inputs().onProgress?.(positionSec, target.duration(), 'leave');
  }

  function rest(target: VideoEngine, isSilent = hasEnded) {
    const leave = () => {
      applyVideoAudioSession(target.player, { background: false });
      target.reportTime(false);
      target.setRate(1);
      target.pause();
    };
    pauseReason = 'lifecycle';
    if (isSilent && isInBackground()) farewells.putOff(leave);
    else leave();
    // At once: another player may play here by the time of the farewell.
    view.setState({ playing: false });
  }

  /** A player that is still to come plays as soon as it is there, however late that is. */
  const isOnItsWay = () =>
    !engine &&
    !isHeld &&
    !isAsleep &&
    view.getState().problem === null &&
    (isAwaited || inputs().autoplay !== false);

  const followSleepTimer = () =>
    joinSleepTimer({
      isPlaying: () => view.getState().playing || isOnItsWay(),
      stop() {
        if (engine && view.getState().playing) pauseForViewer(engine);
        if (!isOnItsWay()) return;
        isAsleep = true;
        view.setState({ pausedChrome: true });
      },
      onDeadline(deadline) {
        engine?.updateNowPlayingMetadata(metadata(deadline));
        engine?.scheduleSleepStop(deadline);
      },
    });

  function onPlayingChange(source: VideoEngine, isPlaying: boolean) {
    const { playing: wasPlaying, isLoading } = view.getState();
    // A phone's player stops whenever it has to load, as after each seek, and goes on by itself.
    mayHaveStopped = !isPlaying && isLoading;
    if (mayHaveStopped) return;
    const reason = pauseReason;
    pauseReason = 'system';
    if (isPlaying) {
      view.setState({ playing: true, pausedChrome: false });
      // News of a start that was called off must not take the sound from who plays by now.
      if (!isAllowed) return;
      isHeld = false;
      if (!lease?.isCurrent()) takeLease(source);
      lease?.resumeFromSystem();
      return;
    }
    const pausedChrome = view.getState().pausedChrome || (wasPlaying && reason !== 'lifecycle');
    view.setState({ playing: false, pausedChrome });
    if (reason === 'system' && isAllowed) {
      isHeld = true;
      lease?.suspendForSystem();
    } else releaseLease();
  }

  function onEnd(source: VideoEngine) {
    hasEnded = true;
    const deadline = sleepEndsAt();
    if (!inputs().active || (deadline !== null && deadline <= Date.now())) return;
    if (inputs().onEnded?.() !== 'replay' || !isAllowed) return;
    seek(source, 0);
    source.play();
  }

  return {
    metadata,
    letPlay,

    /** Puts a new player where it will begin: the same content goes on, other content begins where its caller says. */
    place(next: VideoEngine, isSameContent: boolean): void {
      const goesOnAt = hasEnded ? 0 : position();
      const startAt = isSameContent ? goesOnAt : callerStart();
      hasEnded = false;
      mayHaveStopped = false;
      view.setState({ positionSec: startAt });
      if (Math.abs(startAt - next.position()) > CLOSE_ENOUGH_SEC) next.seek(startAt);
    },

    listen(source: VideoEngine): { remove(): void }[] {
      return [
        source.addListener('playingChange', ({ isPlaying }) => onPlayingChange(source, isPlaying)),
        source.addListener('playToEnd', () => onEnd(source)),
        source.addListener('timeUpdate', ({ currentTime, bufferedPosition }) => {
          if (!isAllowed) return;
          if (Date.now() - beganAt >= SHOWN_AFTER_MS) farewells.say();
          if (mayHaveStopped && !view.getState().isLoading) onPlayingChange(source, source.isPlaying());
          view.setState({ positionSec: currentTime });
          inputs().onProgress?.(currentTime, source.duration(), 'tick');
          // Before it has begun to load nobody knows how long it is.
          const restSec = (source.duration() || Number.POSITIVE_INFINITY) - currentTime;
          if (restSec > 0) inputs().onSupply?.({ aheadSec: bufferedPosition - currentTime, restSec });
        }),
      ];
    },

    /** Called on every change with the player that may be used, if there is one. */
    steer(nextEngine: VideoEngine | null, nextIsAllowed: boolean): void {
      if (nextEngine !== engine || nextIsAllowed !== isAllowed) {
        leaveSleepTimer();
        leaveSleepTimer = () => {};
        releaseLease();
        engine = nextEngine;
        isAllowed = nextIsAllowed;
        if (engine && isAllowed) activate(engine);
        else if (engine) deactivate(engine);
        wasAllowed = isAllowed && (wasAllowed || engine !== null);
        if (isAllowed) leaveSleepTimer = followSleepTimer();
        else isAsleep = false;
      }
      if (engine && isAllowed) engine.updateNowPlayingMetadata(metadata());
    },

    /** The player goes out of use. One that another follows may have to stay a while, but is not heard any more. */
    retire(target: VideoEngine, isFollowed: boolean): void {
      if (isFollowed) target.player.muted = true;
      rest(target, isFollowed || hasEnded);
    },

    /** The app has come back and the player it left is gone: the next one waits, and is made anew when it is played. */
    returnPaused(): void {
      isReturning = true;
    },

    /** The player has shown that it works. */
    settle(): void {
      reloadsOnPlay = false;
    },

    toggle(): void {
      if (!isAllowed) return;
      if (!engine) {
        letPlay();
        return;
      }
      if (view.getState().playing) {
        pauseForViewer(engine);
        return;
      }
      letPlay();
      const wantsNewPlayer = reloadsOnPlay;
      reloadsOnPlay = false;
      if (!wantsNewPlayer || !rebuild()) start(engine);
    },

    seekTo(sec: number): void {
      const { durationSec } = view.getState();
      const target = clampSeekPosition(sec, durationSec);
      if (target === null) return;
      seek(engine, target);
      inputs().onProgress?.(target, durationSec, 'tick');
    },

    /** Only what plays can play faster. */
    setRate(rate: number): void {
      if (isAllowed && (rate === 1 || view.getState().playing)) engine?.setRate(rate);
    },
  };
}
