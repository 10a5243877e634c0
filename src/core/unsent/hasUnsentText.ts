import { isRecord } from '@/core/isRecord';
import { readStoredRecords } from '@/core/storage/deleteStoredRecords';
import { DEVICE_KEYS, DRAFT_KEYS } from '@/core/storage/keys';
import { readSent } from './createFields';

/** The files of a message are listed in its draft. */
const TEXT_KEYS = DRAFT_KEYS.filter(
  (key) => key !== DEVICE_KEYS.messageFiles && key !== DEVICE_KEYS.messagePick,
);

function hasText(draft: unknown): boolean {
  if (!isRecord(draft)) return false;
  const { key: _, sent, ...texts } = draft;
  // The texts with the status "restored" are back in their fields.
  if (typeof sent === 'string')
    return readSent({ key: '', sent }).some(({ status }) => status !== 'restored');
  return Object.values(texts).some((text) => typeof text === 'string' && text.trim() !== '');
}

/** Whether a sign-out would delete texts that were not sent or saved, also those from earlier days. */
export async function hasUnsentText(): Promise<boolean> {
  const records = await readStoredRecords(TEXT_KEYS).catch((): unknown[] => []);
  const drafts = records.filter(isRecord).flatMap((record) => [record.drafts, record.anonymous]);
  return drafts.filter(isRecord).flatMap(Object.values).some(hasText);
}
