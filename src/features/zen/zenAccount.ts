import { queryKeys } from '@/core/cache/queryKeys';
import { type OperationId, unwrap } from '@/core/operations';
import { services } from '@/core/services';
import { signedInUserId } from '@/core/session/principal';
import type { ZenPreferences } from './preferences';

/** What is read here of the account's record. */
export interface ZenAccountRecord {
  personalization: { zenMusic: ZenPreferences };
}

/** The account's own place in the cache: what one screen changes, all others see. */
export const accountKey = (userId: string) => queryKeys.user(userId, 'getMe');

export const fetchAccount = async () => unwrap(await services().invoke<ZenAccountRecord>('getMe'));

const currentUserId = () => signedInUserId(services().session.getSnapshot());

async function callAs(userId: string, operationId: OperationId, body?: unknown): Promise<ZenPreferences> {
  const { invoke, queryClient } = services();
  const mustBeHere = () => {
    if (currentUserId() !== userId) throw new Error('the listener has signed out');
  };
  mustBeHere();
  const record = unwrap(await invoke<ZenAccountRecord>(operationId, { body }));
  mustBeHere();
  // A fetch that began earlier must not put its older answer over this one.
  queryClient.cancelQueries({ queryKey: accountKey(userId) });
  queryClient.setQueryData(accountKey(userId), record);
  return record.personalization.zenMusic;
}

/** The listener's preferences on the server. A call fails when its user is no longer the one signed in. */
export const zenAccount = {
  currentUserId,
  fetchZenPreferences: (userId: string) => callAs(userId, 'getMe'),
  pushZenPreferences: (userId: string, zenMusic: ZenPreferences) =>
    callAs(userId, 'updateMyPreferences', { zenMusic }),
};

export type ZenAccount = typeof zenAccount;
