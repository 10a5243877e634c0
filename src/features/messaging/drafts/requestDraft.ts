import { callServer } from '@/core/callServer';
import type { MessagingMessage } from '@/core/contract/records/messaging';
import { createIdempotencyKeys } from '@/core/operations/createIdempotencyKeys';
import { createPaidTask } from '../transcription/createPaidTask';
import { describeWorkError } from '../transcription/describeWorkError';

/** Whoever has a draft and asks once more wants another one. */
const work = createPaidTask((status) => status === 'succeeded' || status === 'failed');
const withKey = createIdempotencyKeys();

/** Words for a composer, or why there are none. Nothing is ever sent from here. */
export type DraftOutcome = { draft: string } | { problem: string };

/** Answers the conversation as it stands after its newest message. */
export async function draftReply(newest: MessagingMessage): Promise<DraftOutcome> {
  try {
    const { status, draftText } = await work(
      newest.id,
      (key) =>
        callServer('createMessagingReplyDraft', {
          params: { conversationRef: newest.conversationRef },
          body: { throughMessageId: newest.id },
          key,
        }),
      (replyDraftRequestId) => callServer('getMessagingReplyDraft', { params: { replyDraftRequestId } }),
    );
    if (draftText) return { draft: draftText };
    return { problem: status === 'failed' ? '草稿生成失败' : '草稿生成中，稍后再试' };
  } catch (error) {
    return { problem: describeWorkError(error, '起草', '草稿生成失败') };
  }
}

/** Says a message anew for somebody else. */
export async function draftForward({ id, conversationRef }: MessagingMessage): Promise<DraftOutcome> {
  try {
    const { draftText } = await withKey({ conversationRef, id }, (key) =>
      callServer('createMessagingForwardDraft', {
        params: { conversationRef, messageId: id },
        body: { targetConversationRef: conversationRef },
        key,
      }),
    );
    return { draft: draftText };
  } catch (error) {
    return { problem: describeWorkError(error, '起草', '转发草稿生成失败') };
  }
}
