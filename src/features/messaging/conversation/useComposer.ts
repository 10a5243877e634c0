import { useEffect, useEffectEvent, useState } from 'react';
import { useStore } from 'zustand';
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
import { trayOf } from '../attachments/trays';
import { createVoiceNote } from '../composer/createVoiceNote';
import type { OpenConversation } from './useConversation';
import { useFirstMessage } from './useFirstMessage';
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
  const [tray] = useState(() => trayOf(conversationRef));
  const [voiceNote] = useState(() => createVoiceNote(() => services().messagingMedia));
  const items = useStore(tray.store, (state) => state.items);

  /** The server took no message from somebody without a name. The same message waits for another press. */
  const [isUnnamed, setIsUnnamed] = useState(false);
  const hasName = useProfileCompletion().status === 'complete';
  useFirstMessage({ userId, conversationRef, conversation, newest });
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
  const { isSending } = outgoing;
  // A recording goes on its way by itself, and waits among the files only when it has failed.
  const shown = isSending ? items.filter(({ file }) => file.durationMs === undefined) : items;
  const attachmentIds = shown.flatMap(({ state, attachmentId }) =>
    state === 'ready' && attachmentId ? [attachmentId] : [],
  );

  const onVoice = useEffectEvent((file: MessagingPreparedFile) => {
    tray.add([file]);
    outgoing.sendVoice(async () => {
      const item = await tray.settled(file.clientAttachmentId);
      return item?.state === 'ready' ? item.attachmentId : undefined;
    });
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

  /** What stands between the message and the server. */
  function notice(): string | null {
    // An empty field says it itself.
    if (conversation && !canReply) return outgoing.text ? '当前无法发送' : null;
    if (isUnnamed) return hasName ? '资料已补齐，请确认发送' : '请先补齐消息资料；完成后不会自动发送';
    if (!outgoing.isUncertain) return null;
    const mayHaveArrived = hasFailedToRead && !outgoing.isStillHere;
    return mayHaveArrived ? '发送结果不确定，网络恢复后会自动确认' : '刚才没有发出去，请重试';
  }

  return {
    ...outgoing,
    canReply,
    files: shown,
    retryFile: tray.retry,
    removeFile(clientAttachmentId: string) {
      if (isSending) return;
      outgoing.forget();
      tray.remove(clientAttachmentId);
    },
    voiceNote,
    sendLabel: isSending ? '发送中' : isUnnamed && hasName ? '确认发送' : '发送',
    notice: notice(),
    hasMedia: canReply && conversation?.kind === 'peer',
    canSend:
      canReply &&
      !isSending &&
      (!isUnnamed || hasName) &&
      attachmentIds.length === shown.length &&
      (outgoing.text.trim() !== '' || attachmentIds.length > 0),
    changeText(text: string) {
      setIsUnnamed(false);
      outgoing.changeText(text);
    },
    send: () => outgoing.sendText(attachmentIds),
    addFiles(files: MessagingPreparedFile[]) {
      if (!tray.add(files)) showToast('每条消息最多 10 个附件，合计不能超过 50 MB');
      else if (files.length > 0) outgoing.forget();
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
