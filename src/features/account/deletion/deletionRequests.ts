import { invalidatePrivateQueries } from '@/core/cache/queryClient';
import { rereadUserRecords } from '@/core/cache/rereadUserRecords';
import { callServer } from '@/core/callServer';
import type { AccountDeletionRequest } from '@/core/contract/records/account';
import { isApiError, isTransportError } from '@/core/operations';
import { userQuery } from '@/core/serverQueries';
import { services } from '@/core/services';
import { principalOf } from '@/core/session/principal';

type Request = AccountDeletionRequest | null;

/** Puts what the server says of the request where every screen reads it, unless its owner has left meanwhile. */
function keep(userId: string, request: Request): void {
  const { queryClient, session } = services();
  if (principalOf(session) !== userId) return;
  const { queryKey } = userQuery(userId, 'getCurrentAccountDeletionRequest');
  // A read that began before must not land on top of it.
  queryClient.cancelQueries({ queryKey, exact: true });
  queryClient.setQueryData(queryKey, request);
}

/** What the server says now; undefined when it cannot be asked. */
async function lookUp(userId: string): Promise<Request | undefined> {
  const { queryClient } = services();
  const query = userQuery(userId, 'getCurrentAccountDeletionRequest');
  await queryClient.cancelQueries({ queryKey: query.queryKey, exact: true });
  return queryClient
    .fetchQuery({ ...query, staleTime: 0, networkMode: 'always', retry: false })
    .catch(() => undefined);
}

/** Sends the request for a deletion. One whose answer is lost may still be there: then it counts. */
export async function fileDeletion(
  userId: string,
  send: () => Promise<AccountDeletionRequest>,
): Promise<void> {
  try {
    keep(userId, await send());
  } catch (error) {
    const isUndecided =
      isTransportError(error) || (isApiError(error) && error.code !== 'REAUTHENTICATION_REQUIRED');
    if (!isUndecided || !(await lookUp(userId))) throw error;
  }
  rereadUserRecords(services().queryClient, userId, 'getMe');
}

/** Takes the request back. When the answer is lost, or somebody did it elsewhere, the server has the last word. */
export async function withdrawDeletion(userId: string): Promise<void> {
  try {
    await callServer('cancelAccountDeletionRequest');
    keep(userId, null);
  } catch (error) {
    if ((await lookUp(userId)) !== null) throw error;
  }
  const { queryClient, session } = services();
  if (principalOf(session) === userId) invalidatePrivateQueries(queryClient);
}
