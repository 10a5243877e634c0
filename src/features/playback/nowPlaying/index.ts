export * from './nowPlayingMetadata';
export * from './nowPlayingText';
export * from './sleepDeadlineReader';
