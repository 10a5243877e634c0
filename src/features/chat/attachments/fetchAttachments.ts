import { callServer } from '@/core/callServer';
import type { AiMessage, ChatAttachment } from '@/core/contract/records/assistant';
import { isNotFound, isUnreachable } from '@/core/operations';

export interface AttachmentList {
  attachments: ChatAttachment[];
  /** The number of attachments whose status could not be fetched. They keep their previous one. */
  failedCount: number;
}

/** Returns each ID once, in the order of the messages. */
export const attachmentIdsOf = (messages: readonly AiMessage[]): string[] => [
  ...new Set(messages.flatMap(({ attachments }) => attachments.map(({ id }) => id))),
];

/** An attachment that cannot be fetched keeps its `previous` state. Rejects only when none could be fetched. */
export async function fetchAttachments(
  ids: readonly string[],
  previous: readonly ChatAttachment[] = [],
): Promise<AttachmentList> {
  // One request at a time: a conversation may have many attachments, and other requests are waiting too.
  const results: PromiseSettledResult<ChatAttachment>[] = [];
  for (const attachmentId of ids) {
    const last = results.at(-1);
    const isUnreachableNow = last?.status === 'rejected' && isUnreachable(last.reason);
    const [result] = await Promise.allSettled([
      isUnreachableNow
        ? Promise.reject(last.reason)
        : callServer('getAttachment', { params: { attachmentId } }),
    ]);
    results.push(result);
  }
  const failures = results.filter((result) => result.status === 'rejected' && !isNotFound(result.reason));
  const [failure] = failures as PromiseRejectedResult[];
  if (failure && !results.some(({ status }) => status === 'fulfilled')) throw failure.reason;

  const attachments = results.map((result, index) => {
    if (result.status === 'fulfilled') return result.value;
    return isNotFound(result.reason) ? undefined : previous.find(({ id }) => id === ids[index]);
  });
  return { attachments: attachments.filter((each) => each !== undefined), failedCount: failures.length };
}
