import { useEffect, useEffectEvent, useState } from 'react';
import { useStore } from 'zustand';
import { callServer } from '@/core/callServer';
import type { MessagingConversation } from '@/core/contract/records/messaging';
import type { MessagingPreparedFile } from '@/core/media/messagingFiles';
import { services } from '@/core/services';
import {
  isPeerProfileCompletionRequired,
  requireProfileCompletion,
  useProfileCompletion,
} from '@/features/profile/completion';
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
  /** The server could not be asked what it has. */
  hasFailedToRead: boolean;
  onSent: () => void;
}

/** Text, files and voice on their way into one conversation. */
export function useComposer({
  userId,
  conversationRef,
  conversation,
  newest,
  reread,
  hasFailedToRead,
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

  /** The server took no message from somebody without a name. The same message waits for another press. */
  const [isUnnamed, setIsUnnamed] = useState(false);
  const hasName = useProfileCompletion().status === 'complete';
  const outgoing = useOutgoing({
    userId,
    conversationRef,
    newest,
    reread,
    onSent(attachmentIds) {
      setIsUnnamed(false);
      tray.release(attachmentIds);
      onSent();
    },
    onRefused(error) {
      const isForName = isPeerProfileCompletionRequired(conversation?.kind ?? 'peer', error);
      setIsUnnamed(isForName);
      if (isForName) requireProfileCompletion();
      return isForName;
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
    sendLabel: isSending ? '发送中' : isUnnamed && hasName ? '确认发送' : '发送',
    /** What stands between the message and the server. */
    notice: isUnnamed
      ? hasName
        ? '资料已补齐，请确认发送'
        : '请先补齐消息资料；完成后不会自动发送'
      : !outgoing.isUncertain
        ? null
        : hasFailedToRead && !outgoing.isStillHere
          ? '发送结果不确定，网络恢复后会自动确认'
          : '刚才没有发出去，请重试',
    hasMedia: canReply && conversation?.kind === 'peer',
    heldCount: shown.length > 0 ? 0 : outgoing.heldAttachmentIds.length,
    canSend:
      canReply &&
      !isSending &&
      (!isUnnamed || hasName) &&
      ready.length === shown.length &&
      (outgoing.text.trim() !== '' || attachmentIds.length > 0),
    changeText(text: string) {
      setIsUnnamed(false);
      outgoing.changeText(text);
    },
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
