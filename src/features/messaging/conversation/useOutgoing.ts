import { useEffect, useEffectEvent, useState } from 'react';
import { useStore } from 'zustand';
import type { MessagingMessage } from '@/core/contract/records/messaging';
import { isApiError } from '@/core/operations';
import { unsentOf } from '@/core/unsent';
import { useSingleAction } from '@/ui/form';
import { showToast } from '@/ui/toastStore';
import { hasArrived, outgoingMessages, sendMessage } from './outgoing';

interface OutgoingOptions {
  userId: string;
  conversationRef: string;
  /** The newest page, in which a message shows whose answer was lost. */
  newest: readonly MessagingMessage[];
  reread: () => Promise<unknown>;
  /** The server has the message: what it was made of can go. */
  onSent: () => void;
}

/** What is being written, and its way to the server. */
export function useOutgoing({ userId, conversationRef, newest, reread, onSent }: OutgoingOptions) {
  const unsent = useStore(outgoingMessages.record, ({ value }) =>
    unsentOf(value, userId).find(({ id }) => id === conversationRef),
  );
  /** Null until something is typed: then what is unsent from before is shown. */
  const [typed, setTyped] = useState<string | null>(null);
  const { pending: isSending, run } = useSingleAction();
  const text = typed ?? unsent?.value.body ?? '';
  const isUncertain = !!unsent && !unsent.isRefused && !isSending;

  useEffect(() => {
    outgoingMessages.record.load();
  }, []);

  const finish = useEffectEvent(() => {
    outgoingMessages.drop(conversationRef);
    setTyped(null);
    onSent();
  });
  const isThere = !!unsent && !isSending && hasArrived(unsent.value, newest);
  useEffect(() => {
    if (isThere) finish();
  }, [isThere]);

  const send = (attachmentIds: string[]) =>
    run(async () => {
      const body = text.trim();
      const isRepeat =
        unsent?.value.body === body && unsent.value.attachmentIds.join() === attachmentIds.join();
      const after = newest.findLast(({ direction }) => direction === 'self')?.id ?? null;
      const message = isRepeat ? unsent.value : { body, attachmentIds, after };
      const { outcome, error } = await sendMessage(conversationRef, message);
      if (outcome === 'sent') {
        setTyped(null);
        onSent();
        return;
      }
      if (outcome === 'refused') {
        showToast(
          isApiError(error) && error.status === 422 ? '这条消息无法发送，请修改后重试' : '操作失败，请重试',
        );
        return;
      }
      // The server has the last word on what it has.
      if (outcome === 'known') showToast('这条草稿已发送过');
      await reread();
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
    isUncertain,
    send,
  };
}
