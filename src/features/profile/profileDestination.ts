import { callServer } from '@/core/callServer';
import type { MessagingDirectoryResult } from '@/core/contract/records/messaging';
import type { OwnMessagingProfile } from '@/core/contract/records/profile';
import type { DraftChatPeer } from './draftChatMemory';

/** Where a link to a profile, or its QR code, leads. */
export type ProfileMessagingDestination =
  | { kind: 'not-found' | 'self' | 'unavailable' }
  /** There is no conversation yet: the first message starts it. */
  | { kind: 'draft'; peer: DraftChatPeer }
  | { kind: 'conversation'; conversationRef: string };

type Own = Pick<OwnMessagingProfile, 'profileRef' | 'uniqueId'>;

function profileMessagingDestination(
  uniqueId: string,
  { profile, existingConversation }: MessagingDirectoryResult,
  own: Own,
): ProfileMessagingDestination {
  if (profile?.uniqueId !== uniqueId) return { kind: 'not-found' };
  const { profileRef, displayNickname, avatar, acceptsMessages } = profile;
  if (profileRef === own.profileRef || uniqueId === own.uniqueId) return { kind: 'self' };
  const isClosed = existingConversation?.blockedByMe || existingConversation?.canReply === false;
  if (!acceptsMessages || isClosed) return { kind: 'unavailable' };
  if (existingConversation) return { kind: 'conversation', conversationRef: existingConversation.ref };
  return { kind: 'draft', peer: { profileRef, uniqueId, displayNickname, avatarUrl: avatar.url } };
}

/** Rejects with the first error of the two requests. */
export async function resolveProfileMessagingDestination(
  uniqueId: string,
): Promise<ProfileMessagingDestination> {
  const [found, own] = await Promise.all([
    callServer('searchMessagingDirectoryExact', { params: { q: uniqueId } }),
    callServer('getOwnMessagingProfile'),
  ]);
  return profileMessagingDestination(uniqueId, found, own);
}
