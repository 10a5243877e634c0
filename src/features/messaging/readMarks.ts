import { rereadUserRecords } from '@/core/cache/rereadUserRecords';
import { callServer } from '@/core/callServer';
import { services } from '@/core/services';
import { principalOf } from '@/core/session/principal';

/** Reads the counts and lists again in which it shows what is unread. */
async function rereadUnread(): Promise<void> {
  const { queryClient, session } = services();
  const userId = principalOf(session);
  if (userId) {
    await rereadUserRecords(queryClient, userId, 'getMessagingSummary', 'listMessagingConversations');
  }
}

export async function markRead(conversationRef: string, throughMessageId: string): Promise<void> {
  await callServer('markMessagingConversationRead', {
    params: { conversationRef },
    body: { throughMessageId },
  });
  await rereadUnread();
}

export async function markUnread(conversationRef: string): Promise<void> {
  await callServer('markMessagingConversationUnread', { params: { conversationRef } });
  await rereadUnread();
}
