import { callServer } from '@/core/callServer';
import type { AttachmentProcessingDecision, ChatAttachment } from '@/core/contract/records/assistant';
import { isNotFound, mayHaveSucceeded } from '@/core/operations';
import { createIdempotencyKeys } from '@/core/operations/createIdempotencyKeys';
import { endingAfter } from '@/core/streams/replyEnding';
import { describeUnsentError } from '@/ui/state/describeError';
import { canBeDeleted, openQuote } from './attachmentCopy';

/** Shared by all screens, so that a retry from another screen has the same key. */
const withKey = createIdempotencyKeys();

/** Returns null when the attachment has been deleted, and undefined when the request fails. */
const fetchAttachment = (attachmentId: string): Promise<ChatAttachment | null | undefined> =>
  callServer('getAttachment', { params: { attachmentId } }).catch((error) =>
    isNotFound(error) ? null : undefined,
  );

const DONE_COPY = { run: '已确认 OCR 处理', decline: '已跳过 OCR' };

/** Accepts or declines the paid text recognition of an attachment. Returns a message for the user. */
export async function decideOcr(
  attachment: ChatAttachment,
  choice: 'run' | 'decline',
): Promise<string | null> {
  const quote = openQuote(attachment);
  if (!quote) return null;
  const { id: quoteId, confirmedCreditsMaxAllowed: confirmedCreditsMax } = quote;
  const body: AttachmentProcessingDecision =
    choice === 'run'
      ? { decision: 'run_paid_ocr', quoteId, confirmedCreditsMax }
      : { decision: 'decline_ocr', quoteId };
  const params = { attachmentId: attachment.id };
  try {
    await withKey({ params, body }, (key) => callServer('decideAttachmentProcessing', { params, body, key }));
    return DONE_COPY[choice];
  } catch (error) {
    const reason = describeUnsentError(error);
    if (reason) return reason;
    const ending = endingAfter(error);
    if (ending === 'no-credits') return '余额不足，本次未扣费';
    if (ending === 'uncertain') {
      const now = await fetchAttachment(attachment.id);
      if (now === undefined) return '结果不确定，请稍后再试；不会重复扣费';
      if (now && !openQuote(now)) return DONE_COPY[choice];
    }
    return '确认失败，报价可能已过期';
  }
}

export async function deleteAttachment({ id }: ChatAttachment): Promise<string> {
  try {
    await callServer('deleteAttachment', { params: { attachmentId: id } });
  } catch (error) {
    const reason = describeUnsentError(error);
    if (reason) return reason;
    const now = mayHaveSucceeded(error) ? await fetchAttachment(id) : undefined;
    const isDone = isNotFound(error) || now === null || (now && !canBeDeleted(now));
    if (!isDone) return '删除失败，请重试';
  }
  return '附件已进入删除流程';
}
