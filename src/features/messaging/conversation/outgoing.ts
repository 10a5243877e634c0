import { callServer } from '@/core/callServer';
import type { MessagingMessage } from '@/core/contract/records/messaging';
import { isRecord } from '@/core/isRecord';
import { isApiError } from '@/core/operations';
import { services } from '@/core/services';
import { whenPersonLeaves } from '@/core/session/personSteps';
import { principalOf } from '@/core/session/principal';
import { createUnsentStore, type UnsentOutcome } from '@/core/unsent';
import { commitSendResult } from './conversationRecords';

/** A message on its way. The same one is sent under the same key until the server has said yes or no. */
export interface Outgoing {
  body: string;
  attachmentIds: string[];
  /** The newest own message that was known when it was first sent. */
  after: string | null;
}

function readOutgoing(stored: unknown): Outgoing | null {
  if (!isRecord(stored) || typeof stored.body !== 'string' || !Array.isArray(stored.attachmentIds))
    return null;
  const after = typeof stored.after === 'string' ? stored.after : null;
  return { body: stored.body, attachmentIds: stored.attachmentIds.map(String), after };
}

const refusals = new Map<string, unknown>();

/** At most one for each conversation, by its reference. It is sent only when its person presses. */
export const outgoingMessages = createUnsentStore<Outgoing>({
  name: 'messages',
  read: readOutgoing,
  sendsItself: false,
  person: () => principalOf(services().session),
  async send({ id: conversationRef, userId, key, value: { body, attachmentIds } }) {
    refusals.delete(conversationRef);
    try {
      const result = await callServer('sendMessagingMessage', {
        params: { conversationRef },
        body: {
          body,
          attachmentIds: attachmentIds.length > 0 ? attachmentIds : undefined,
          clientMessageId: key,
        },
        key,
      });
      if (userId) await commitSendResult(userId, result);
    } catch (error) {
      refusals.set(conversationRef, error);
      throw error;
    }
  },
});

whenPersonLeaves({
  after(_userId, { lapsed }) {
    if (!lapsed) return outgoingMessages.record.change(() => []);
  },
});

/** "known": the server has a message under this key already, or cannot take it under this one. */
export type SendOutcome = Exclude<UnsentOutcome, 'refused'> | 'refused' | 'known';

export async function sendMessage(
  conversationRef: string,
  message: Outgoing,
): Promise<{ outcome: SendOutcome; error: unknown }> {
  const outcome = await outgoingMessages.keep(conversationRef, message);
  const error = refusals.get(conversationRef);
  const isKnown = outcome === 'refused' && isApiError(error) && error.status === 409;
  return { outcome: isKnown ? 'known' : outcome, error };
}

/** Whether the message has arrived after all, although its answer was lost. */
export function hasArrived(
  { body, attachmentIds, after }: Outgoing,
  messages: readonly MessagingMessage[],
): boolean {
  const start = after === null ? 0 : messages.findIndex(({ id }) => id === after) + 1;
  return messages
    .slice(start)
    .some(
      ({ direction, content, attachments }) =>
        direction === 'self' &&
        content.text === body &&
        attachments.map(({ id }) => id).join() === attachmentIds.join(),
    );
}
