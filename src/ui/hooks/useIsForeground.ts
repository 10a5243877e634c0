import { useSyncExternalStore } from 'react';
import { AppState } from 'react-native';

function subscribe(onChange: () => void) {
  const subscription = AppState.addEventListener('change', onChange);
  return () => subscription.remove();
}

const isForeground = () => AppState.currentState !== 'background' && AppState.currentState !== 'inactive';

/** Whether the user can see the app; a state that the system does not name counts as seen. */
export const useIsForeground = () => useSyncExternalStore(subscribe, isForeground);
