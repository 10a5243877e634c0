import { callServer } from '@/core/callServer';
import type { MessagingMessage } from '@/core/contract/records/messaging';
import { getCurrentUserId, services } from '@/core/services';
import { deleteRecalledFiles } from '../attachments/attachmentFiles';
import { lastEventOf } from '../events/messagingEventStream';

/** An opened search result: a message with those before and after it. */
export interface Hit {
  /** Fetches these messages again. */
  cursor: string;
  messages: MessagingMessage[];
  focusId: string;
  /** The latest event that the messages include. */
  lastEvent: object | undefined;
}

export const HIT_HAS_CHANGED = '消息上下文已变化，请重新搜索';

export async function fetchHit(conversationRef: string, cursor: string): Promise<Hit> {
  const lastEvent = lastEventOf(services(), getCurrentUserId() ?? '');
  const { before, focus, after } = await callServer('getMessagingMessageContext', {
    params: { conversationRef, cursor },
  });
  const messages = [...before, focus, ...after];
  deleteRecalledFiles(messages);
  return { cursor, messages, focusId: focus.id, lastEvent };
}
