import { onlineManager } from '@tanstack/react-query';
import { reportNetworkChange } from '@/core/reachability';

/** The managers watch the browser themselves. They only lack the state at the start. */
export function followDeviceSignals(): void {
  onlineManager.setOnline(navigator.onLine);
  onlineManager.subscribe((isOnline) => isOnline && reportNetworkChange());
}
