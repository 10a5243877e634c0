import { focusManager, onlineManager } from '@tanstack/react-query';
import { addNetworkStateListener, getNetworkStateAsync, type NetworkState } from 'expo-network';
import { AppState } from 'react-native';
import { reportNetworkChange } from '@/core/reachability';

/** Tells `onlineManager` whether the phone is online, and `focusManager` whether the app is in the foreground. */
export function followDeviceSignals(): void {
  onlineManager.setEventListener((setOnline) => {
    let latest: NetworkState | undefined;
    const report = (state: NetworkState) => {
      if (latest && state.type !== latest.type && state.type !== 'NONE') reportNetworkChange();
      latest = state;
      // A network of an unknown type may work, so it counts as online.
      setOnline(state.type !== 'NONE');
    };
    const subscription = addNetworkStateListener(report);
    getNetworkStateAsync().then(
      (state) => latest ?? report(state),
      () => {},
    );
    return () => subscription.remove();
  });
  focusManager.setEventListener((setFocused) => {
    const subscription = AppState.addEventListener('change', (state) => setFocused(state === 'active'));
    return () => subscription.remove();
  });
}
