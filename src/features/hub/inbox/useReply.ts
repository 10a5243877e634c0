import { useState } from 'react';
import { callServer } from '@/core/callServer';
import type { InboxMessage } from '@/core/contract/records/inbox';
import { isApiError } from '@/core/operations';
import { createRequestKeys } from '@/core/operations/createRequestKeys';
import { useSingleAction } from '@/ui/form';
import { showToast } from '@/ui/toastStore';

interface ReplyOptions {
  threadId: string;
  messages: readonly InboxMessage[];
  /** Gives the messages as the server has them now. */
  reread: () => Promise<readonly InboxMessage[] | null>;
}

/** Writes in a ticket. Whether an answer that was lost meant yes, the thread itself says. */
export function useReply({ threadId, messages, reread }: ReplyOptions) {
  const [text, setText] = useState('');
  const [isUncertain, setIsUncertain] = useState(false);
  const [withKey] = useState(createRequestKeys);
  const { pending, run } = useSingleAction();

  async function send() {
    const bodyMd = text.trim();
    if (!bodyMd) return;
    const known = new Set(messages.map(({ id }) => id));
    setIsUncertain(false);
    const clear = () => setText((current) => (current === text ? '' : current));
    try {
      const body = { bodyMd };
      await withKey(body, (key) => callServer('createInboxMessage', { params: { threadId }, body, key }));
      clear();
      await reread();
    } catch (error) {
      if (isApiError(error) && error.status === 403) {
        showToast('这个工单已关闭回复');
        await reread();
        return;
      }
      const isThere = (await reread())?.some(
        (message) => message.sender === 'user' && message.bodyMd === bodyMd && !known.has(message.id),
      );
      if (isThere) clear();
      else setIsUncertain(true);
    }
  }
  return { text, setText, isUncertain, isSending: pending, send: () => run(send) };
}
