import { focusManager, onlineManager } from '@tanstack/react-query';
import { followDeviceSignals } from '@/core/platform/deviceSignals';
import type { AuthSession, AuthSnapshot } from './types';

const FIRST_WAIT_MS = 5_000;
const LONGEST_WAIT_MS = 60_000;

/** A network that has just come back often needs a moment, so one failure is not the last try. */
const waitAfter = (failures: number) => Math.min(FIRST_WAIT_MS * 2 ** (failures - 1), LONGEST_WAIT_MS);

/**
 * Renews a session that could not reach the server: when the network returns, when the app comes to the foreground,
 * and now and then while both are there. `onRecovered` then loads what the start had to do without.
 */
export function startSessionRecovery(
  session: Pick<AuthSession, 'store' | 'refreshOnce'>,
  onRecovered: () => Promise<void>,
): () => void {
  let failures = 0;
  let nextTry: ReturnType<typeof setTimeout> | undefined;

  async function recover() {
    const isLost = session.store.getState().status === 'recoverable-offline';
    if (!isLost || !onlineManager.isOnline() || !focusManager.isFocused()) return;
    if (await session.refreshOnce()) await onRecovered();
  }

  function follow({ status }: AuthSnapshot) {
    if (status === 'refreshing') return;
    clearTimeout(nextTry);
    failures = status === 'recoverable-offline' ? failures + 1 : 0;
    if (failures > 0) nextTry = setTimeout(recover, waitAfter(failures));
  }

  followDeviceSignals();
  follow(session.store.getState());
  const stops = [
    session.store.subscribe((now, before) => now.status !== before.status && follow(now)),
    onlineManager.subscribe(recover),
    focusManager.subscribe(recover),
  ];
  return () => {
    clearTimeout(nextTry);
    for (const stop of stops) stop();
  };
}
