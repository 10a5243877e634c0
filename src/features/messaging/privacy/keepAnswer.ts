import type { Answer } from '@/core/contract/serverOperations';
import { userQuery } from '@/core/serverQueries';
import { services } from '@/core/services';
import { principalOf } from '@/core/session/principal';

type Settings = 'getMessagingSettings' | 'getManagedDmSettings';

/** Sends a change and shows its answer in place of what was read before. After a lost answer the server is read again. */
export async function keepAnswer<Id extends Settings>(
  id: Id,
  send: () => Promise<Answer<Id>>,
): Promise<void> {
  const { session, queryClient } = services();
  const userId = principalOf(session);
  const { queryKey } = userQuery(userId ?? '', id);
  try {
    const answer = await send();
    if (!userId || principalOf(session) !== userId) return;
    // A reading that began before the change must not land on top of it.
    await queryClient.cancelQueries({ queryKey });
    queryClient.setQueryData<unknown>(queryKey, answer);
  } catch (error) {
    queryClient.invalidateQueries({ queryKey });
    throw error;
  }
}
