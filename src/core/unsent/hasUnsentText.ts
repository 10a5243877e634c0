import { isRecord } from '@/core/isRecord';
import { serverClock } from '@/core/operations';
import { readStoredRecords } from '@/core/storage/deleteStoredRecords';
import { DEVICE_KEYS, DRAFT_KEYS } from '@/core/storage/keys';
import { waitUntilSettled } from '@/core/waitAtMost';

const TIME_LIMIT_MS = 1_000;

/** The files of a message are listed in its draft. */
const TEXT_KEYS = DRAFT_KEYS.filter(
  (key) => key !== DEVICE_KEYS.messageFiles && key !== DEVICE_KEYS.messagePick,
);

function hasText(draft: unknown): boolean {
  // Sent texts with the status "restored" are back in their fields.
  if (Array.isArray(draft)) return draft.some((sent) => isRecord(sent) && sent.status !== 'restored');
  if (!isRecord(draft)) return false;
  const { key: _, expiresAt, ...texts } = draft;
  const isExpired = !!expiresAt && Number(expiresAt) < serverClock.now();
  // The server no longer accepts an expired edit. A comment that the user began before the edit can still be sent.
  const unsent = isExpired ? [texts.aside] : Object.values(texts);
  return unsent.some((text) => typeof text === 'string' && text.trim() !== '');
}

/** Whether a sign-out would delete texts that were not sent or saved, also those from earlier days. */
export async function hasUnsentText(): Promise<boolean> {
  let records: unknown[] = [];
  const read = readStoredRecords(TEXT_KEYS).then((stored) => {
    records = stored;
  });
  // A sign-out must not wait for storage that does not answer.
  await waitUntilSettled(TIME_LIMIT_MS, read);
  const drafts = records.filter(isRecord).flatMap((record) => [record.entries, record.anonymous]);
  return drafts.filter(isRecord).flatMap(Object.values).some(hasText);
}
