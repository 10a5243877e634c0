import type { VoiceRecorder } from './voiceRecorder';

const BITS_PER_SECOND = 128_000;

export function createVoiceRecorder(): VoiceRecorder {
  const contentType = MediaRecorder.isTypeSupported('audio/mp4') ? 'audio/mp4' : 'audio/webm';
  let stream: MediaStream | undefined;
  let recorder: MediaRecorder | undefined;
  let recorded: Promise<Blob> | undefined;
  let uri: string | null = null;
  let limit: ReturnType<typeof setTimeout> | undefined;

  const end = () => {
    clearTimeout(limit);
    if (recorder?.state === 'recording') recorder.stop();
  };

  return {
    contentType,
    async prepare() {
      stream = await navigator.mediaDevices.getUserMedia({ audio: true });
      recorder = new MediaRecorder(stream, { mimeType: contentType, audioBitsPerSecond: BITS_PER_SECOND });
    },
    record(maxSeconds) {
      recorded = new Promise((resolve) => {
        recorder?.addEventListener('dataavailable', ({ data }) => resolve(data));
      });
      recorder?.start();
      limit = setTimeout(end, maxSeconds * 1000);
    },
    async stop() {
      end();
      if (recorded) uri = URL.createObjectURL(await recorded);
    },
    uri: () => uri,
    release() {
      end();
      for (const track of stream?.getTracks() ?? []) track.stop();
    },
  };
}
