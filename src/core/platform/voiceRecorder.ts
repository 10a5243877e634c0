const audio = () => require('expo-audio') as typeof import('expo-audio');

/** Records into a file of the cache. */
export interface VoiceRecorder {
  /** A phone records MPEG-4; some browsers cannot. */
  contentType: 'audio/mp4' | 'audio/webm';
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
    contentType: 'audio/mp4',
    prepare: () => recorder.prepareToRecordAsync(RecordingPresets.HIGH_QUALITY),
    record: (maxSeconds) => recorder.record({ forDuration: maxSeconds }),
    stop: () => recorder.stop(),
    uri: () => recorder.uri || null,
    release: () => recorder.release(),
  };
}
