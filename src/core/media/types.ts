export interface ZenTrack {
  id: string;
  title: string;
  subtitle: string | null;
  uri: string;
  artworkUrl: string | null;
  durationSec: number | null;
}

export type AudioStatus = 'idle' | 'loading' | 'playing' | 'paused' | 'ended' | 'error';
export type RepeatMode = 'none' | 'one' | 'all';
export type AppActivity = 'active' | 'inactive' | 'background';

export interface AudioEngineSnapshot {
  status: AudioStatus;
  track: ZenTrack | null;
  queue: readonly ZenTrack[];
  /** Position of `track` in `queue`; -1 when there is none. */
  index: number;
  positionSec: number;
  durationSec: number;
  volume: number;
  backgroundEnabled: boolean;
  repeat: RepeatMode;
  shuffle: boolean;
  lastError: null | 'audio-operation-failed';
}

export interface QueueOptions {
  /** Goes on from the last track to the first, and ends where it began. */
  wrapsAround?: boolean;
  /** Asked whenever a track is about to come up. What plays already plays on. */
  isSkipped?: (track: ZenTrack) => boolean;
}

/** Plays one queue through one player. Its promises never reject: a failure shows in the snapshot. */
export interface AudioEngine {
  getSnapshot(): AudioEngineSnapshot;
  subscribe(listener: () => void): () => void;
  playQueue(queue: readonly ZenTrack[], index?: number, options?: QueueOptions): Promise<void>;
  play(): Promise<void>;
  pause(): Promise<void>;
  toggle(): Promise<void>;
  seekTo(seconds: number): Promise<void>;
  next(): Promise<void>;
  previous(): Promise<void>;
  setVolume(volume: number): void;
  setRepeat(mode: RepeatMode): void;
  setShuffle(on: boolean): void;
  updateLockScreenMetadata(brand: { artist: string; artworkUrl?: string }): void;
  /** Epoch milliseconds after which the queue no longer advances by itself. */
  scheduleSleepStop(at: number | null): void;
  stop(): Promise<void>;
  applyBackgroundGate(): Promise<void>;
  onAudioBecomingNoisy(): void;
  onAppStateChange(state: AppActivity): void;
}

export interface LockScreenMetadata {
  title: string;
  artist: string;
  artworkUrl?: string;
}

export interface LockScreenControls {
  showSeekForward: boolean;
  showSeekBackward: boolean;
}

export interface AudioMode {
  playsInSilentMode: boolean;
  shouldPlayInBackground: boolean;
  interruptionMode: 'doNotMix' | 'duckOthers';
}

export interface AudioPlayerStatus {
  currentTime: number;
  duration: number;
  /** Also while it loads what it is to play. */
  playing: boolean;
  /** It could play, and somebody has told it not to: the engine, the lock screen, or the phone for a call. */
  paused: boolean;
  /** The source has just played to its end. */
  didJustFinish: boolean;
  error?: string | null;
}

/** One player of the device, as the engine sees it. */
export interface AudioBackendPlayer {
  play(): void;
  /** Plays again after a failure, unless somebody is known to have paused it meanwhile. */
  playOn(): void;
  pause(): void;
  seekTo(seconds: number): Promise<void>;
  replace(uri: string): void;
  remove(): void;
  setVolume(volume: number): void;
  setActiveForLockScreen(active: boolean, metadata?: LockScreenMetadata, controls?: LockScreenControls): void;
  updateLockScreenMetadata(metadata: LockScreenMetadata): void;
  addListener(
    event: 'playbackStatusUpdate',
    listener: (status: AudioPlayerStatus) => void,
  ): { remove(): void };
}

export interface AudioBackend {
  createPlayer(): AudioBackendPlayer;
  setAudioMode(mode: AudioMode): Promise<void>;
}
