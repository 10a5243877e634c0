import { rereadUserRecords } from '@/core/cache/rereadUserRecords';
import { callServer } from '@/core/callServer';
import type { OwnMessagingProfileUpdate } from '@/core/contract/records/profile';
import { userQuery } from '@/core/serverQueries';
import { services } from '@/core/services';
import { principalOf } from '@/core/session/principal';

/** Sends the change and shows the answer wherever the profile is on the screen, unless its owner has left. */
export async function updateOwnProfile(body: OwnMessagingProfileUpdate, key?: string): Promise<void> {
  const { session, queryClient } = services();
  const userId = principalOf(session);
  const { profile } = await callServer('updateOwnMessagingProfile', { body, key });
  if (!userId || principalOf(session) !== userId) return;
  const { queryKey } = userQuery(userId, 'getOwnMessagingProfile');
  // A reading that began before the change must not land on top of it.
  await queryClient.cancelQueries({ queryKey });
  queryClient.setQueryData(queryKey, profile);
  // The account goes by the same name.
  rereadUserRecords(queryClient, userId, 'getMe');
}
