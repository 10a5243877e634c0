import { callServer } from '@/core/callServer';
import { services } from '@/core/services';
import { whenPersonLeaves } from '@/core/session/personSteps';
import { createAttachmentTray } from './createAttachmentTray';
import { uploadAttachment } from './uploadAttachment';

const trays = new Map<string, ReturnType<typeof createAttachmentTray>>();

/** The files of the message that is being written there. They wait while the conversation is left. */
export function trayOf(conversationRef: string) {
  const known = trays.get(conversationRef);
  if (known) return known;
  const tray = createAttachmentTray({
    upload: (options) => uploadAttachment({ ...options, conversationRef }),
    remove: (attachmentId, key) =>
      callServer('deleteMessagingAttachmentDraft', { params: { attachmentId }, key }),
    onFailure: (stage) => services().telemetry.log('warn', 'messaging_attachment_upload_failed', { stage }),
  });
  trays.set(conversationRef, tray);
  return tray;
}

whenPersonLeaves({
  after(_userId, { lapsed }) {
    if (lapsed) return;
    for (const tray of trays.values()) tray.clear();
    trays.clear();
  },
});
