import type { MessagingPreparedFile } from '@/core/media/messagingFiles';
import { showToast } from '@/ui/toastStore';
import type { PendingFile } from '../attachments/createAttachmentList';
import { attachmentsOf } from '../attachments/messageAttachments';
import { changeFiles, fileIds, messageFields } from '../messageFields';

/** The files of the draft, and removed files that are still being deleted from the server. */
export function filesOf(items: readonly PendingFile[], draft: { files: string } | undefined): PendingFile[] {
  const ids = fileIds(draft?.files);
  return items.filter(({ file, isUnwanted }) => isUnwanted || ids.includes(file.clientAttachmentId));
}

/** Adds files to the message that this user is writing. The session may have expired while they were being chosen. */
export function addToMessage(conversationRef: string, added: MessagingPreparedFile[], userId: string): void {
  const attachments = attachmentsOf(conversationRef);
  const { draft } = messageFields.field(conversationRef, userId);
  if (!attachments.add(added, filesOf(attachments.store.getState().items, draft)))
    showToast('每条消息最多 10 个附件，合计不能超过 50 MB');
  else {
    const ids = added.map((file) => file.clientAttachmentId);
    changeFiles(conversationRef, (known) => [...known, ...ids], userId);
  }
}
