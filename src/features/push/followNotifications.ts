import type { Href } from 'expo-router';
import { queryKeys } from '@/core/cache/queryKeys';
import { refetchQueries } from '@/core/cache/refetchQueries';
import { TAB_ROOTS } from '@/core/navigation';
import type { NativePushPort } from '@/core/platform/types';
import { services } from '@/core/services';
import { isActivePage, returnTo } from '@/shell/returnTo';
import { isNewTap } from './newTaps';
import { createNotificationLedger } from './notificationLedger';
import { decodePushPayload, destinationFor, invalidationsFor, type PushPayload } from './pushPayload';

const TABS: readonly Href[] = Object.values(TAB_ROOTS);

/** Whether somebody is looking at the very conversation or thread that it tells of, where its news shows by itself. */
export function isInSight(raw: unknown): boolean {
  const payload = decodePushPayload(raw);
  const place = payload && destinationFor(payload);
  return place !== null && !TABS.includes(place) && isActivePage(place);
}

/**
 * Reads again what a notification brings news of, and opens it when it is tapped. Whose session has ended meanwhile is
 * asked for a sign-in there. Returns how to stop.
 */
export function followNotifications(port: NativePushPort, userId: string | null): () => void {
  const received = createNotificationLedger();
  let isStopped = false;

  function readNews(payload: PushPayload) {
    if (!userId) return;
    const { own = [], public: everybodys = [] } = invalidationsFor(payload);
    refetchQueries(
      services().queryClient,
      ...own.map((operationId) => queryKeys.userPrefix(userId, operationId)),
      ...everybodys.map((operationId) => queryKeys.prefix('public', operationId)),
    );
  }

  function receive(raw: unknown) {
    const payload = decodePushPayload(raw);
    if (payload && received.accept(payload.notificationId)) readNews(payload);
  }

  async function respond(raw: unknown) {
    // The device would hand it over again at the next start.
    port.clearLastResponse();
    const payload = decodePushPayload(raw);
    if (!payload || !(await isNewTap(payload.notificationId)) || isStopped) return;
    readNews(payload);
    returnTo(destinationFor(payload));
  }

  const subscriptions = [port.addNotificationListener(receive), port.addResponseListener(respond)];
  // One that has come before anybody listened.
  const missed = port.getLastResponsePayload();
  if (missed) respond(missed);
  return () => {
    isStopped = true;
    for (const subscription of subscriptions) subscription.remove();
  };
}
