import { createStore } from 'zustand/vanilla';
import type { LocalDownloadArtifact } from '@/core/files/downloadStorage';
import type { MessageAudioPlayback, MessageAudioStatus } from '@/core/media/messageAudioPlayback';

interface VoicePlayerState extends Pick<MessageAudioStatus, 'playing' | 'currentTimeSec' | 'durationSec'> {
  /** The recording is being downloaded or prepared. */
  isBusy: boolean;
  failure: 'download' | 'playback' | null;
}

const STOPPED: VoicePlayerState = {
  playing: false,
  currentTimeSec: 0,
  durationSec: 0,
  isBusy: false,
  failure: null,
};

/** Plays a voice message, which is downloaded at the first press. */
export function createVoicePlayer({
  fetchFile,
  open,
}: {
  fetchFile(): Promise<Pick<LocalDownloadArtifact, 'uri' | 'dispose'>>;
  open(uri: string): MessageAudioPlayback;
}) {
  const store = createStore<VoicePlayerState>(() => STOPPED);
  let playback: MessageAudioPlayback | null = null;
  let dispose = async () => {};
  let isLoaded = false;
  /** Counts the playbacks. Late results of earlier ones are ignored. */
  let latest = 0;

  function release() {
    latest += 1;
    playback?.dispose();
    playback = null;
    isLoaded = false;
    dispose().catch(() => {});
    dispose = async () => {};
  }

  function fail(failure: VoicePlayerState['failure']) {
    release();
    store.setState({ ...STOPPED, failure });
  }

  async function start() {
    latest += 1;
    const current = latest;
    store.setState({ ...STOPPED, isBusy: true });
    try {
      const file = await fetchFile();
      if (current !== latest) return void file.dispose().catch(() => {});
      dispose = file.dispose;
      playback = open(file.uri);
      playback.subscribe(({ error, loaded, playing, currentTimeSec, durationSec }) => {
        if (current !== latest) return;
        if (error) return fail('playback');
        isLoaded = loaded;
        store.setState({ playing, currentTimeSec, durationSec, isBusy: !loaded });
      });
      playback?.play();
    } catch {
      if (current === latest) fail('download');
    }
  }

  return {
    store,
    /** Plays or pauses. Does nothing while the recording is loading. */
    toggle(): void {
      if (!playback) {
        if (!store.getState().isBusy) start();
      } else if (isLoaded) {
        if (store.getState().playing) playback.pause();
        else playback.play();
      }
    },
    /** Stops the playback and releases the file. */
    release,
  };
}
