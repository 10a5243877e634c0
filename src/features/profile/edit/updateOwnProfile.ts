import { callServer } from '@/core/callServer';
import type { OwnMessagingProfileUpdate } from '@/core/contract/records/profile';
import { services } from '@/core/services';
import { principalOf } from '@/core/session/principal';
import { keepRecord, rereadUserRecords } from '@/core/userRecords';

/** Sends the change and shows the answer wherever the profile is on the screen, unless its owner has left. */
export async function updateOwnProfile(body: OwnMessagingProfileUpdate, key?: string): Promise<void> {
  const userId = principalOf(services().session);
  const { profile } = await callServer('updateOwnMessagingProfile', { body, key });
  if (!userId) return;
  keepRecord(userId, 'getOwnMessagingProfile', profile);
  // The account goes by the same name.
  rereadUserRecords(userId, 'getMe');
}
