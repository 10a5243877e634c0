import { useEffect, useEffectEvent, useState } from 'react';
import { useStore } from 'zustand';
import { callServer } from '@/core/callServer';
import type { MessagingConversation } from '@/core/contract/records/messaging';
import type { MessagingPreparedFile } from '@/core/media/messagingFiles';
import { services } from '@/core/services';
import { useIsForeground } from '@/ui/hooks';
import { showToast } from '@/ui/toastStore';
import { createAttachmentTray } from '../attachments/createAttachmentTray';
import { uploadAttachment } from '../attachments/uploadAttachment';
import { createVoiceNote } from '../composer/createVoiceNote';
import type { OpenConversation } from './useConversation';
import { useOutgoing } from './useOutgoing';

interface ComposerOptions extends Pick<OpenConversation, 'newest' | 'reread'> {
  userId: string;
  conversationRef: string;
  conversation: MessagingConversation | undefined;
  onSent: () => void;
}

/** Text, files and voice on their way into one conversation. */
export function useComposer({
  userId,
  conversationRef,
  conversation,
  newest,
  reread,
  onSent,
}: ComposerOptions) {
  const [tray] = useState(() =>
    createAttachmentTray({
      upload: (options) => uploadAttachment({ ...options, conversationRef }),
      remove: (attachmentId, key) =>
        callServer('deleteMessagingAttachmentDraft', { params: { attachmentId }, key }),
      onFailure: (stage) => services().telemetry.log('warn', 'messaging_attachment_upload_failed', { stage }),
    }),
  );
  const [voiceNote] = useState(() => createVoiceNote(() => services().messagingMedia));
  /** The recording that is sent as soon as it is there. */
  const [voiceId, setVoiceId] = useState<string | null>(null);
  const items = useStore(tray.store, (state) => state.items);
  const shown = items.filter(({ file }) => file.clientAttachmentId !== voiceId);
  useEffect(() => tray.clear, [tray]);

  const outgoing = useOutgoing({
    userId,
    conversationRef,
    newest,
    reread,
    onSent(attachmentIds) {
      tray.release(attachmentIds);
      onSent();
    },
  });
  const canReply = conversation?.canReply ?? false;
  const isSending = outgoing.isSending || voiceId !== null;
  const ready = shown.flatMap(({ state, attachmentId }) =>
    state === 'ready' && attachmentId ? [attachmentId] : [],
  );
  // After a restart only the server still has the files.
  const attachmentIds = shown.length > 0 ? ready : outgoing.heldAttachmentIds;

  const onVoice = useEffectEvent(async (file: MessagingPreparedFile) => {
    setVoiceId(file.clientAttachmentId);
    tray.add([file]);
    const item = await tray.settled(file.clientAttachmentId);
    if (item?.attachmentId && item.state === 'ready') await outgoing.sendVoice(item.attachmentId);
    setVoiceId(null);
  });
  useEffect(
    () =>
      voiceNote.connect({
        onVoice: (file) => onVoice(file),
        onProblem(message, isForSettings) {
          showToast(message);
          if (isForSettings) services().platform.permissions.openSettings();
        },
      }),
    [voiceNote],
  );
  const isForeground = useIsForeground();
  useEffect(() => {
    if (!isForeground) voiceNote.cancel();
  }, [isForeground, voiceNote]);

  return {
    ...outgoing,
    canReply,
    isSending,
    tray: { ...tray, items: shown },
    voiceNote,
    hasMedia: canReply && conversation?.kind === 'peer',
    heldCount: shown.length > 0 ? 0 : outgoing.heldAttachmentIds.length,
    canSend:
      canReply &&
      !isSending &&
      ready.length === shown.length &&
      (outgoing.text.trim() !== '' || attachmentIds.length > 0),
    send: () => outgoing.sendText(attachmentIds),
    addFiles(files: MessagingPreparedFile[]) {
      if (!tray.add(files)) showToast('每条消息最多 10 个附件，合计不能超过 50 MB');
    },
    /** Asked before somebody speaks, and not after. */
    mayRecord(): boolean {
      const objection =
        shown.length > 0
          ? '请先发送或移除待发送附件'
          : isSending || outgoing.isUncertain
            ? '当前暂时无法发送语音'
            : null;
      if (objection) showToast(objection);
      return !objection;
    },
  };
}
