import { useEffect, useRef } from 'react';
import type { MessagingAttachment } from '@/core/contract/records/messaging';
import type { LocalDownloadArtifact } from '@/core/files/downloadStorage';
import { services } from '@/core/services';
import { useSingleAction } from '@/ui/form';
import { showToast } from '@/ui/toastStore';
import { downloadAttachment } from '../attachments/downloadAttachment';
import { saveMessageImageToPhotos } from './saveMessageImageToPhotos';

/** Shares and saves pictures. `lend` gives the file of one that is on the device already. */
export function useImageActions(lend: (attachmentId: string) => LocalDownloadArtifact | undefined) {
  const sharing = useSingleAction();
  const viewer = useRef<AbortController>(null);
  useEffect(() => {
    const open = new AbortController();
    viewer.current = open;
    return () => open.abort();
  }, []);

  const fileOf = async (attachment: MessagingAttachment, signal?: AbortSignal) =>
    lend(attachment.id) ?? downloadAttachment(attachment, signal);

  return {
    isSharing: sharing.pending,
    share: (attachment: MessagingAttachment) =>
      sharing.run(async () => {
        const signal = viewer.current?.signal;
        try {
          const file = await fileOf(attachment, signal);
          // Nobody who has left the picture expects a sheet.
          if (signal?.aborted) await file.dispose();
          else await services().share.shareLocal(file, '分享图片');
        } catch {
          if (!signal?.aborted) showToast('系统分享暂不可用');
        }
      }),
    save: (attachment: MessagingAttachment) => saveMessageImageToPhotos(attachment, () => fileOf(attachment)),
  };
}
