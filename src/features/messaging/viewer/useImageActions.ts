import type { MessagingAttachment } from '@/core/contract/records/messaging';
import type { LocalDownloadArtifact } from '@/core/files/downloadStorage';
import { downloadAttachment } from '../attachments/downloadAttachment';
import { useShare } from '../attachments/useShare';
import { saveMessageImageToPhotos } from './saveMessageImageToPhotos';

/** Shares and saves pictures. `lend` gives the file of one that is on the device already. */
export function useImageActions(lend: (attachmentId: string) => LocalDownloadArtifact | undefined) {
  const { isSharing, share } = useShare();
  const fileOf = async (attachment: MessagingAttachment, signal?: AbortSignal) =>
    lend(attachment.id) ?? downloadAttachment(attachment, signal);

  return {
    isSharing,
    share: (attachment: MessagingAttachment, close: () => void) =>
      share({
        title: '分享图片',
        failure: '系统分享暂不可用',
        fetch: (signal) => fileOf(attachment, signal),
        close,
      }),
    save: (attachment: MessagingAttachment) => saveMessageImageToPhotos(attachment, () => fileOf(attachment)),
  };
}
