import { callServer } from '@/core/callServer';
import type { MessagingMessage } from '@/core/contract/records/messaging';
import { createIdempotencyKeys } from '@/core/operations/createIdempotencyKeys';
import { createPaidTask } from '../transcription/createPaidTask';
import { describeWorkError } from '../transcription/describeWorkError';

/** When a draft is finished, the next request creates another one. */
const runDraftTask = createPaidTask((status) => status === 'succeeded' || status === 'failed');
const withKey = createIdempotencyKeys();

const UNCLEAR = '草稿生成结果不确定，请稍后再试';

/** A draft for the composer, or the reason why there is none. Drafts are never sent automatically. */
export type DraftOutcome = { draft: string } | { problem: string };

/** Drafts a reply to the conversation up to its newest message. */
export async function draftReply(newest: MessagingMessage, isWanted?: () => boolean): Promise<DraftOutcome> {
  try {
    const { status, draftText } = await runDraftTask(
      newest.id,
      (key) =>
        callServer('createMessagingReplyDraft', {
          params: { conversationRef: newest.conversationRef },
          body: { throughMessageId: newest.id },
          key,
        }),
      (replyDraftRequestId) => callServer('getMessagingReplyDraft', { params: { replyDraftRequestId } }),
      isWanted,
    );
    if (draftText) return { draft: draftText };
    return { problem: status === 'failed' ? '草稿生成失败' : '草稿生成中，稍后再试' };
  } catch (error) {
    return { problem: describeWorkError(error, '起草', '草稿生成失败', UNCLEAR) };
  }
}

export async function draftForward(
  { id, conversationRef }: MessagingMessage,
  isWanted?: () => boolean,
): Promise<DraftOutcome> {
  try {
    const { draftText } = await withKey(
      { conversationRef, id },
      (key) =>
        callServer('createMessagingForwardDraft', {
          params: { conversationRef, messageId: id },
          body: { targetConversationRef: conversationRef },
          key,
        }),
      isWanted,
    );
    return { draft: draftText };
  } catch (error) {
    return { problem: describeWorkError(error, '起草', '转发草稿生成失败', UNCLEAR) };
  }
}
