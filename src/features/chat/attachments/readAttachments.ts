import { callServer } from '@/core/callServer';
import type { AiMessage, ChatAttachment } from '@/core/contract/records/assistant';
import { isGone, isUnreachable } from '@/core/operations';

export interface AttachmentList {
  attachments: ChatAttachment[];
  /** The number of attachments whose status could not be fetched. They keep their previous one. */
  unread: number;
}

/** Returns each ID once, in the order of the messages. */
export const attachmentIdsOf = (messages: readonly AiMessage[]): string[] => [
  ...new Set(messages.flatMap(({ attachments }) => attachments.map(({ id }) => id))),
];

/** An attachment that cannot be fetched keeps its `previous` state. Rejects only when none could be fetched. */
export async function readAttachments(
  ids: readonly string[],
  known: readonly ChatAttachment[] = [],
): Promise<AttachmentList> {
  // One request at a time: a conversation may have many attachments, and other requests are waiting too.
  const answers: PromiseSettledResult<ChatAttachment>[] = [];
  for (const attachmentId of ids) {
    const last = answers.at(-1);
    const isLost = last?.status === 'rejected' && isUnreachable(last.reason);
    const [answer] = await Promise.allSettled([
      isLost ? Promise.reject(last.reason) : callServer('getAttachment', { params: { attachmentId } }),
    ]);
    answers.push(answer);
  }
  const failures = answers.filter((answer) => answer.status === 'rejected' && !isGone(answer.reason));
  const [failure] = failures as PromiseRejectedResult[];
  if (failure && !answers.some(({ status }) => status === 'fulfilled')) throw failure.reason;

  const attachments = answers.map((answer, index) => {
    if (answer.status === 'fulfilled') return answer.value;
    return isGone(answer.reason) ? undefined : known.find(({ id }) => id === ids[index]);
  });
  return { attachments: attachments.filter((each) => each !== undefined), unread: failures.length };
}
