import { INVALID, listOf, text } from '@/core/contract/parsers';
import { createDeviceRecord } from '@/core/storage/deviceRecord';
import { DEVICE_KEYS } from '@/core/storage/keys';
import { waitAtMost } from '@/core/waitAtMost';

const MAX_STORED = 32;
/** If the stored IDs have not loaded after this time, a tap counts as new. */
const TIME_LIMIT_MS = 1_000;

const ids = listOf(text);

/**
 * The IDs of the notifications that the user has opened, newest last. Not deleted by a sign-out: Android may deliver an
 * old tap after it too.
 */
const opened = createDeviceRecord<readonly string[]>({
  key: DEVICE_KEYS.openedNotifications,
  empty: [],
  read(stored) {
    const read = ids(stored);
    return read === INVALID ? [] : read;
  },
});

/**
 * Whether a notification is opened for the first time. Android delivers the tap that started the app again whenever it
 * recreates the app, even days later.
 */
export async function isNewTap(notificationId: string): Promise<boolean> {
  await waitAtMost(TIME_LIMIT_MS, opened.load());
  if (opened.getState().value.includes(notificationId)) return false;
  opened.change((before) => [...before, notificationId].slice(-MAX_STORED));
  return true;
}
