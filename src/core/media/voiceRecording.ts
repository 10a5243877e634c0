import { deleteFile } from '@/core/platform/files';
import { createVoiceRecorder, type VoiceRecorder } from '@/core/platform/voiceRecorder';
import { acquireMessageAudioFocus } from './mediaLeases';
import { type MessagingPreparedFile, prepareFile } from './messagingFiles';
import { MESSAGING_ATTACHMENT_LIMITS } from './messagingLimits';

const audio = () => require('expo-audio') as typeof import('expo-audio');

export interface VoiceRecordingHandle {
  /** Epoch milliseconds. */
  startedAt: number;
  /** Fails when the recording was cancelled, or lost the microphone to other media. */
  stop(): Promise<MessagingPreparedFile>;
  cancel(): Promise<void>;
}

const { maxVoiceMs } = MESSAGING_ATTACHMENT_LIMITS;

const setAudioMode = (allowsRecording: boolean) =>
  audio().setAudioModeAsync({
    allowsRecording,
    playsInSilentMode: true,
    interruptionMode: 'doNotMix',
    shouldPlayInBackground: false,
    ...(allowsRecording ? {} : { shouldRouteThroughEarpiece: false }),
  });

/** The microphone must have been permitted. Playing media gives way; media that starts later ends the recording. */
export async function startVoiceRecording(): Promise<VoiceRecordingHandle> {
  const startedAt = Date.now();
  let recorder: VoiceRecorder | undefined;
  let hasStarted = false;
  let lostFocus = false;
  let settlement: Promise<MessagingPreparedFile | null> | undefined;

  const lease = acquireMessageAudioFocus(() => {
    lostFocus = true;
    if (hasStarted) settle(false).catch(() => {});
  });

  async function cleanUp() {
    // A mode that cannot be set back must not cost the recording.
    await setAudioMode(false).catch(() => {});
    lease.release();
    recorder?.release();
  }

  async function end(isKept: boolean): Promise<MessagingPreparedFile | null> {
    const durationMs = Math.min(maxVoiceMs, Date.now() - startedAt);
    let uri: string | null = null;
    let isComplete = false;
    try {
      await recorder?.stop();
      isComplete = true;
    } finally {
      uri = recorder?.uri() ?? null;
      await cleanUp();
      if (uri && !(isComplete && isKept && !lostFocus)) await deleteFile(uri);
    }
    if (!isKept || lostFocus) return null;
    if (!uri) throw new Error('voice recording produced no file');
    const contentType = recorder?.contentType ?? 'audio/mp4';
    const name = `voice-${startedAt}.${contentType === 'audio/mp4' ? 'm4a' : 'webm'}`;
    return prepareFile({ uri, name, contentType, isOwned: true, durationMs });
  }

  /** The first of stop, cancel and a lost focus decides; the later ones share its outcome. */
  function settle(isKept: boolean) {
    settlement ??= end(isKept);
    return settlement;
  }

  function assertFocus() {
    if (!lease.isCurrent()) throw new Error('voice recording lost media focus during startup');
  }

  try {
    await setAudioMode(true);
    assertFocus();
    recorder = createVoiceRecorder();
    await recorder.prepare();
    assertFocus();
    recorder.record(maxVoiceMs / 1000);
    hasStarted = true;
  } catch (error) {
    await settle(false).catch(() => {});
    throw error;
  }

  return {
    startedAt,
    async stop() {
      const file = await settle(true);
      if (!file) throw new Error('voice recording was cancelled');
      return file;
    },
    async cancel() {
      await settle(false).catch(() => {});
    },
  };
}
