import { useEffect, useReducer, useState } from 'react';
import type { MessagingAttachment } from '@/core/contract/records/messaging';
import { isTemporary } from '@/core/operations';
import { onReconnect, onRetryWorthwhile } from '@/core/reachability';
import { acquireAttachment } from './attachmentFiles';
import type { AttachmentFile } from './createAttachmentFiles';

/**
 * The file of an attachment, kept while the component is mounted. If the connection was lost, the download is retried
 * automatically.
 */
export function useAttachmentFile(attachment: MessagingAttachment) {
  const [file, setFile] = useState<AttachmentFile | null>(null);
  const [failure, setFailure] = useState<{ error: unknown } | null>(null);
  const [attempt, retry] = useReducer((count: number) => count + 1, 0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: for each file and retry, not for each new record
  useEffect(() => {
    const caller = new AbortController();
    let dispose = async () => {};
    setFailure(null);
    acquireAttachment(attachment, caller.signal).then(
      (acquired) => {
        if (caller.signal.aborted) return acquired.dispose();
        dispose = acquired.dispose;
        setFile(acquired);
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
