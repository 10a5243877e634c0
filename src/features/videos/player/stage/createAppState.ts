import type { AppStateStatus } from 'react-native';
import { deferredTeardown } from './deferredTeardown';
import type { StageEnvironment } from './stageConditions';

export interface AppStateHost {
  /** Whether playback may continue while the app is in the background. */
  backgroundReady(): boolean;
  appState(): AppStateStatus;
  onAppState(listener: (state: AppStateStatus) => void): () => void;
}

interface AppStateOptions {
  host: AppStateHost;
  onBackgroundReady(isReady: boolean): void;
  /** The app was in the background, and no video could play there. */
  onReturn(): void;
  /** Called after each change of the environment. */
  onChange(): void;
}

/** Follows the app to the background and back. */
export function createAppState({ host, onBackgroundReady, onReturn, onChange }: AppStateOptions) {
  const environment: StageEnvironment = {
    appState: host.appState(),
    backgroundReady: host.backgroundReady(),
    isDetaching: false,
  };
  let leftWithoutBackgroundPlayback = false;
  let returnFrame = 0;

  function change(next: AppStateStatus) {
    if (next === 'active') deferredTeardown.run();
    environment.backgroundReady = host.backgroundReady();
    onBackgroundReady(environment.backgroundReady);
    if (next !== 'active') {
      leftWithoutBackgroundPlayback ||= !environment.backgroundReady;
    } else if (leftWithoutBackgroundPlayback) {
      leftWithoutBackgroundPlayback = false;
      onReturn();
      environment.isDetaching = true;
      returnFrame = requestAnimationFrame(() => {
        environment.isDetaching = false;
        onChange();
      });
    }
    environment.appState = next;
    onChange();
  }

  return {
    environment: environment as Readonly<StageEnvironment>,
    isInBackground: () => environment.appState === 'background',

    /** Returns a function that stops. */
    follow(): () => void {
      const unsubscribe = host.onAppState(change);
      return () => {
        unsubscribe();
        cancelAnimationFrame(returnFrame);
      };
    },
  };
}
