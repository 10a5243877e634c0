import type { MessagingAttachment } from '@/core/contract/records/messaging';
import { services } from '@/core/services';
import { attachmentState } from './attachmentState';
import { imageFilename } from './imageFilename';
import { playableFilename } from './playableFilename';

/** Downloads a copy for the caller, who deletes it with `dispose`. */
export async function downloadAttachment(attachment: MessagingAttachment, signal?: AbortSignal) {
  const { id, kind, filename, contentType, sizeBytes } = attachment;
  if (['processing', 'unknown'].includes(attachmentState(attachment))) {
    throw new Error('attachment is not ready for download');
  }
  const name =
    kind === 'audio'
      ? playableFilename(filename, contentType)
      : (kind === 'image' && imageFilename(filename, contentType)) || filename;
  if (name === null) throw new TypeError('no player knows this type of recording');
  const file = await services().downloads.download({
    operationId: 'downloadMessagingAttachment',
    path: { attachmentId: id },
    filename: name,
    allowedContentTypes: ['application/octet-stream'],
    expectedTotalLength: sizeBytes,
    signal,
  });
  return { ...file, contentType };
}
