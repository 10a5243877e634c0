import {
  registerSleepTimerMetadataSink,
  registerSleepTimerPlaybackSource,
  registerSleepTimerSink,
} from '@/features/playback/sleepTimer';

interface Sleeper {
  isPlaying(): boolean;
  /** The timer has run out. */
  stop(): void;
  /** Told at once, and each time the deadline changes. */
  onDeadline(deadline: number | null): void;
}

/** Lets the app's sleep timer stop a player. Returns the function that takes it out again. */
export function joinSleepTimer({ isPlaying, stop, onDeadline }: Sleeper): () => void {
  const leaves = [
    registerSleepTimerMetadataSink(onDeadline),
    registerSleepTimerPlaybackSource(isPlaying),
    registerSleepTimerSink(stop),
  ];
  return () => {
    for (const leave of leaves) leave();
    onDeadline(null);
  };
}
