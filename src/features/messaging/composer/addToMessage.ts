import type { MessagingPreparedFile } from '@/core/media/messagingFiles';
import { showToast } from '@/ui/toastStore';
import type { TrayItem } from '../attachments/createAttachmentList';
import { attachmentsOf } from '../attachments/messageAttachments';
import { changeFiles, fileIds, messageFields } from '../messageFields';

/** The files of the message that is being written, and those that are still being taken back. */
export function filesOf(items: readonly TrayItem[], draft: { files: string } | undefined): TrayItem[] {
  const ids = fileIds(draft?.files);
  return items.filter(({ file, isUnwanted }) => isUnwanted || ids.includes(file.clientAttachmentId));
}

/** Puts files into the message that is being written there. */
export function addToMessage(conversationRef: string, added: MessagingPreparedFile[]): void {
  const tray = attachmentsOf(conversationRef);
  const { draft } = messageFields.field(conversationRef);
  if (!tray.add(added, filesOf(tray.store.getState().items, draft)))
    showToast('每条消息最多 10 个附件，合计不能超过 50 MB');
  else changeFiles(conversationRef, (known) => [...known, ...added.map((file) => file.clientAttachmentId)]);
}
