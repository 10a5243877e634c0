import { INVALID, listOf, text } from '@/core/contract/read';
import { createDeviceRecord } from '@/core/storage/deviceRecord';
import { DEVICE_KEYS } from '@/core/storage/keys';
import { waitAtMost } from '@/core/waitAtMost';

const REMEMBERED = 32;
/** A device takes a moment to read, and nobody who has tapped wants to wait for more. */
const PATIENCE_MS = 1_000;

const ids = listOf(text);

/** The notifications that have been opened, the latest last. They outlive a sign-out, as Android's memory does. */
const opened = createDeviceRecord<readonly string[]>({
  key: DEVICE_KEYS.openedNotifications,
  empty: [],
  read(stored) {
    const read = ids(stored);
    return read === INVALID ? [] : read;
  },
});

/**
 * Whether somebody has just tapped it. Android hands the tap that has started the app over again whenever the app is put
 * together anew, also days later.
 */
export async function isNewTap(notificationId: string): Promise<boolean> {
  await waitAtMost(PATIENCE_MS, opened.load());
  if (opened.getState().value.includes(notificationId)) return false;
  opened.change((before) => [...before, notificationId].slice(-REMEMBERED));
  return true;
}
