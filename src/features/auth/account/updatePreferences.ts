import { queryKeys } from '@/core/cache/queryKeys';
import { callServer } from '@/core/callServer';
import type { MeRecord, PreferencesUpdate } from '@/core/contract/records/account';
import { services } from '@/core/services';
import { principalOf } from '@/core/session/principal';

/** Sends the change and puts the answer in place of the cached account record, unless its owner has left. */
export async function updatePreferences(update: PreferencesUpdate): Promise<MeRecord> {
  const { session, queryClient } = services();
  const userId = principalOf(session);
  const me = await callServer('updateMyPreferences', { body: update });
  if (userId && principalOf(session) === userId) {
    const queryKey = queryKeys.user(userId, 'getMe');
    // A read that began before the change must not land on top of it.
    queryClient.cancelQueries({ queryKey, exact: true });
    queryClient.setQueryData(queryKey, me);
  }
  return me;
}
