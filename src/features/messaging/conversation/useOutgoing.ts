import { useEffect, useEffectEvent, useState } from 'react';
import { useStore } from 'zustand';
import type { MessagingMessage } from '@/core/contract/records/messaging';
import { hasNeverLeft, isApiError } from '@/core/operations';
import { unsentOf } from '@/core/unsent';
import { useSingleAction } from '@/ui/form';
import { showToast } from '@/ui/toastStore';
import { hasArrived, type Outgoing, outgoingMessages, sendMessage } from './outgoing';

interface OutgoingOptions {
  userId: string;
  conversationRef: string;
  /** The newest page, in which a message shows whose answer was lost. */
  newest: readonly MessagingMessage[];
  reread: () => Promise<unknown>;
  /** The server has the message, and these files with it. */
  onSent: (attachmentIds: readonly string[]) => void;
  /** Whether a refusal has a reason that is dealt with elsewhere. */
  onRefused: (error: unknown) => boolean;
}

const refusalText = (error: unknown): string =>
  isApiError(error) && error.status === 422 ? '这条消息无法发送，请修改后重试' : '操作失败，请重试';

/** What is being written, and its way to the server. */
export function useOutgoing({ userId, conversationRef, newest, reread, onSent, onRefused }: OutgoingOptions) {
  const unsent = useStore(outgoingMessages.record, ({ value }) =>
    unsentOf(value, userId).find(({ id }) => id === conversationRef),
  );
  /** Null until something is typed: then what is unsent from before is shown. */
  const [typed, setTyped] = useState<string | null>(null);
  /** Whether no try to send the message that waits has left the phone. */
  const [isStillHere, setIsStillHere] = useState(false);
  const { pending: isSending, run } = useSingleAction();
  const text = typed ?? unsent?.value.body ?? '';

  useEffect(() => {
    outgoingMessages.record.load();
  }, []);

  function finish({ body, attachmentIds }: Outgoing) {
    // What was typed beside it stays.
    if (typed?.trim() === body) setTyped(null);
    onSent(attachmentIds);
  }

  const arrived = unsent && !isSending && hasArrived(unsent.value, newest) ? unsent.value : undefined;
  const noticeArrival = useEffectEvent((message: Outgoing) => {
    outgoingMessages.drop(conversationRef);
    finish(message);
  });
  useEffect(() => {
    if (arrived) noticeArrival(arrived);
  }, [arrived]);

  const send = (body: string, attachmentIds: string[]) =>
    run(async () => {
      const isRepeat =
        unsent?.value.body === body && unsent.value.attachmentIds.join() === attachmentIds.join();
      const after = newest.findLast(({ direction }) => direction === 'self')?.id ?? null;
      const message = isRepeat ? unsent.value : { body, attachmentIds, after };
      const { outcome, error } = await sendMessage(conversationRef, message);
      setIsStillHere(hasNeverLeft(error) && (!isRepeat || isStillHere));
      if (outcome === 'sent') finish(message);
      else if (outcome === 'refused') {
        if (!onRefused(error)) showToast(refusalText(error));
      } else if (isApiError(error) && error.code === 'ACCOUNT_DELETION_PENDING') {
        showToast('账号删除申请处理中');
      } else {
        if (outcome === 'known') showToast('这条草稿已发送过');
        // The server has the last word on what it has.
        await reread();
      }
    });

  return {
    text,
    changeText(next: string) {
      if (isSending) return;
      setTyped(next);
      // Another text is another message.
      if (unsent) outgoingMessages.drop(conversationRef);
    },
    isSending,
    isStillHere,
    isUncertain: !!unsent && !unsent.isRefused && !isSending,
    heldAttachmentIds: typed === null ? (unsent?.value.attachmentIds ?? []) : [],
    sendText: (attachmentIds: string[]) => send(text.trim(), attachmentIds),
    sendVoice: (attachmentId: string) => send('', [attachmentId]),
  };
}
