import { callServer } from '@/core/callServer';
import type { MeRecord, PreferencesUpdate } from '@/core/contract/records/account';
import { services } from '@/core/services';
import { principalOf } from '@/core/session/principal';
import { keepRecord, rereadUserRecords } from '@/core/userRecords';

/** Sends the change and puts the answer in place of the cached account record, unless its owner has left. */
export async function updatePreferences(update: PreferencesUpdate): Promise<MeRecord> {
  const userId = principalOf(services().session);
  const me = await callServer('updateMyPreferences', { body: update });
  if (userId) keepRecord(userId, 'getMe', me);
  // What the assistant offers depends on it, and is taken for good for minutes.
  if (update.deepResearchEnabled !== undefined) rereadUserRecords(userId, 'listModels');
  return me;
}
