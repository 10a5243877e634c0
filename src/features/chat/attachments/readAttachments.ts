import { callServer } from '@/core/callServer';
import type { AiMessage, ChatAttachment } from '@/core/contract/records/assistant';
import { isGone } from '@/core/operations';

export interface AttachmentList {
  attachments: ChatAttachment[];
  /** How many could not be read just now. What was known of them before stands in their place. */
  unread: number;
}

/** Every attachment once, where it is named first. */
export const attachmentIdsOf = (messages: readonly AiMessage[]): string[] => [
  ...new Set(messages.flatMap(({ attachments }) => attachments.map(({ id }) => id))),
];

/** One that fails keeps what was known of it. It all fails only when nothing at all was learnt. */
export async function readAttachments(
  ids: readonly string[],
  known: readonly ChatAttachment[] = [],
): Promise<AttachmentList> {
  const answers = await Promise.allSettled(
    ids.map((attachmentId) => callServer('getAttachment', { params: { attachmentId } })),
  );
  const failures = answers.filter((answer) => answer.status === 'rejected' && !isGone(answer.reason));
  const [failure] = failures as PromiseRejectedResult[];
  if (failure && !answers.some(({ status }) => status === 'fulfilled')) throw failure.reason;

  const attachments = answers.map((answer, index) => {
    if (answer.status === 'fulfilled') return answer.value;
    return isGone(answer.reason) ? undefined : known.find(({ id }) => id === ids[index]);
  });
  return { attachments: attachments.filter((each) => each !== undefined), unread: failures.length };
}
