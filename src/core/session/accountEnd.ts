import { isRecord } from '@/core/isRecord';
import { createDeviceRecord } from '@/core/storage/deviceRecord';
import { DEVICE_KEYS } from '@/core/storage/keys';
import { within } from '@/core/within';
import { whenPersonLeaves } from './personSteps';

const PATIENCE_MS = 1_000;

interface AccountEnd {
  userId: string;
  endsAt: string;
}

/** Outlives the app: whoever has asked for the end of their account may not open it before that has come. */
const record = createDeviceRecord<AccountEnd | null>({
  key: DEVICE_KEYS.accountEnd,
  empty: null,
  read: (stored) =>
    isRecord(stored) && typeof stored.userId === 'string' && typeof stored.endsAt === 'string'
      ? { userId: stored.userId, endsAt: stored.endsAt }
      : null,
});

/** Null when the account is not to be deleted, or not any more. */
export async function noteAccountEnd(userId: string, endsAt: string | null): Promise<void> {
  // Where nothing is known already, there is nothing to write.
  await record.load();
  await record.change((known) => {
    const isTheirs = known?.userId === userId;
    if (endsAt === null) return isTheirs ? null : known;
    return isTheirs && known.endsAt === endsAt ? known : { userId, endsAt };
  });
}

whenPersonLeaves({
  after(userId, { isGone }) {
    if (isGone) return noteAccountEnd(userId, null);
  },
});

export async function hasAccountEnded(userId: string, now: number): Promise<boolean> {
  // Nobody is kept from leaving by a device that does not answer.
  await within(PATIENCE_MS, record.load());
  const { value } = record.getState();
  return value?.userId === userId && Date.parse(value.endsAt) <= now;
}
