import { onlineManager } from '@tanstack/react-query';
import { reportNetworkChange } from '@/core/reachability';

/** The managers watch the browser by themselves; they only miss how it began. */
export function followDeviceSignals(): void {
  onlineManager.setOnline(navigator.onLine);
  onlineManager.subscribe((isOnline) => isOnline && reportNetworkChange());
}
