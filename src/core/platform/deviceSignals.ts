import { focusManager, onlineManager } from '@tanstack/react-query';
import { addNetworkStateListener, getNetworkStateAsync, type NetworkState } from 'expo-network';
import { AppState } from 'react-native';
import { reportNetworkChange } from '@/core/reachability';

/** How long Android may still deliver reports from before the app's return. */
const LATE_REPORTS_MS = 1_000;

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
    /** Ignores the answer if the phone has reported a change meanwhile. */
    const check = () => {
      const before = latest;
      getNetworkStateAsync().then(
        (state) => latest === before && report(state),
        () => {},
      );
    };
    check();
    // Android may block the network for an app in the background. The package reports that as "NONE". Before Android 10, it
    // does not report the end of the block.
    let timer: ReturnType<typeof setTimeout> | undefined;
    const returns = AppState.addEventListener('change', (state) => {
      clearTimeout(timer);
      if (state === 'active') timer = setTimeout(() => latest?.type === 'NONE' && check(), LATE_REPORTS_MS);
    });
    return () => {
      clearTimeout(timer);
      returns.remove();
      subscription.remove();
    };
  });
  focusManager.setEventListener((setFocused) => {
    const subscription = AppState.addEventListener('change', (state) => setFocused(state === 'active'));
    return () => subscription.remove();
  });
}
