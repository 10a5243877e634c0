import { useEffect, useReducer, useState } from 'react';
import type { MessagingAttachment } from '@/core/contract/records/messaging';
import { isTemporary } from '@/core/operations';
import { onReconnect, onRetryWorthwhile } from '@/core/reach';
import { acquireAttachment } from './attachmentFiles';
import type { AttachmentFile } from './createAttachmentFiles';

/** The file for as long as the caller is on the screen. One that got lost is fetched again by itself. */
export function useAttachmentFile(attachment: MessagingAttachment) {
  const [file, setFile] = useState<AttachmentFile | null>(null);
  const [failure, setFailure] = useState<{ error: unknown } | null>(null);
  const [attempt, retry] = useReducer((count: number) => count + 1, 0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the same file may come in a new record, and an attempt is a new start
  useEffect(() => {
    const caller = new AbortController();
    let dispose = async () => {};
    setFailure(null);
    acquireAttachment(attachment, caller.signal).then(
      (borrowed) => {
        if (caller.signal.aborted) return borrowed.dispose();
        dispose = borrowed.dispose;
        setFile(borrowed);
      },
      (error) => caller.signal.aborted || setFailure({ error }),
    );
    return () => {
      caller.abort();
      dispose();
    };
  }, [attachment.id, attempt]);

  useEffect(() => {
    if (!failure) return;
    return isTemporary(failure.error) ? onRetryWorthwhile(attempt + 1, retry) : onReconnect(retry);
  }, [failure, attempt]);

  return { file, hasFailed: failure !== null, retry };
}
