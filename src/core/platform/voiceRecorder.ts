const audio = () => require('expo-audio') as typeof import('expo-audio');

/** Records MPEG-4 audio into a file of the cache. */
export interface VoiceRecorder {
  prepare(): Promise<void>;
  /** Stops by itself after so many seconds. */
  record(maxSeconds: number): void;
  stop(): Promise<void>;
  uri(): string | null;
  release(): void;
}

export function createVoiceRecorder(): VoiceRecorder {
  const { AudioModule, RecordingPresets } = audio();
  const recorder = new AudioModule.AudioRecorder(RecordingPresets.HIGH_QUALITY);
  return {
    prepare: () => recorder.prepareToRecordAsync(RecordingPresets.HIGH_QUALITY),
    record: (maxSeconds) => recorder.record({ forDuration: maxSeconds }),
    stop: () => recorder.stop(),
    uri: () => recorder.uri || null,
    release: () => recorder.release(),
  };
}
