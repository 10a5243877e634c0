import { useEffect, useRef, useState } from 'react';
import { fillPath } from '@/core/operations';
import { operationPath, services } from '@/core/services';
import { isUnderWay } from '@/core/streams/chatSend';
import { type ChatSend, createChatSend } from '@/core/streams/createChatSend';
import type { Question } from './question';
import type { Turn } from './turns';

/** Asks one question after the other in a conversation, and follows their replies while the screen is there. */
export function useChatStream(conversationId: string) {
  const [turns, setTurns] = useState<readonly Turn[]>([]);
  const latest = useRef<{ id: string; chat: ChatSend }>(null);
  useEffect(() => () => latest.current?.chat.stop(), []);

  return {
    turns,
    /**
     * Resolves when the reply has ended, however it did. While another one is under way nothing is sent. Of the earlier
     * turns those in `open` are still shown.
     */
    async send(question: Question, model: string, open: readonly Turn[]): Promise<void> {
      const before = latest.current;
      if (before && isUnderWay(before.chat.store.getState())) return;
      const { text, clientMessageId, replaces } = question;
      // What has arrived of a reply stays in sight while the same question is asked again.
      const chat = before?.id === clientMessageId ? before.chat : createChatSend(services().chatStream);
      latest.current = { id: clientMessageId, chat };
      const turn: Turn = { ...question, store: chat.store };
      setTurns([...open, turn]);
      await chat.send({
        text,
        clientMessageId,
        request: {
          operationId: 'sendMessage',
          path: fillPath(operationPath('sendMessage'), { conversationId }),
          body: { content: text, model, clientMessageId, regenerateAssistantMessageId: replaces },
        },
      });
      setTurns((known) => known.map((each) => (each === turn ? { ...turn, endedAt: Date.now() } : each)));
    },
  };
}
