import { useEffect } from 'react';
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { fillPath } from '@/core/operations';
import { operationPath, services } from '@/core/services';
import { whenPersonLeaves } from '@/core/session/personSteps';
import { isUnderWay } from '@/core/streams/chatSend';
import { type ChatSend, createChatSend } from '@/core/streams/createChatSend';
import type { Question } from './question';
import type { Turn } from './turns';

interface LiveTurn extends Turn {
  chat: ChatSend;
}

const NO_TURNS: readonly LiveTurn[] = [];

/** By conversation. A reply outlives its screen: whoever looks elsewhere meanwhile finds it on the way back. */
const turnsStore = createStore<Readonly<Record<string, readonly LiveTurn[]>>>(() => ({}));
const turnsOf = (conversationId: string) => turnsStore.getState()[conversationId] ?? NO_TURNS;
const setTurns = (conversationId: string, turns: readonly LiveTurn[]) =>
  turnsStore.setState({ [conversationId]: turns });

whenPersonLeaves({
  after(_userId, { lapsed }) {
    if (lapsed) return;
    for (const { chat } of Object.values(turnsStore.getState()).flat()) chat.stop();
    turnsStore.setState({}, true);
  },
});

/** Asks one question after the other in a conversation, and follows their replies. */
export function useChatStream(conversationId: string) {
  // What has ended stands in the history at the next visit.
  useEffect(
    () => () =>
      setTurns(
        conversationId,
        turnsOf(conversationId).filter(({ endedAt }) => endedAt === undefined),
      ),
    [conversationId],
  );

  return {
    turns: useStore(turnsStore, (all) => all[conversationId] ?? NO_TURNS),
    /**
     * Resolves when the reply has ended, however it did. While another one is under way nothing is sent. Of the
     * earlier turns those in `open` are still shown.
     */
    async send(question: Question, model: string, open: readonly Turn[]): Promise<void> {
      const turns = turnsOf(conversationId);
      const before = turns.at(-1);
      if (before && isUnderWay(before.store.getState())) return;
      const { text, clientMessageId, replaces } = question;
      // What has arrived of a reply stays in sight while the same question is asked again.
      const isSame = before?.clientMessageId === clientMessageId;
      const chat = isSame ? before.chat : createChatSend(services().chatStream);
      const turn: LiveTurn = { ...question, store: chat.store, chat };
      setTurns(conversationId, [...turns.filter((each) => open.includes(each)), turn]);
      await chat.send({
        text,
        clientMessageId,
        request: {
          operationId: 'sendMessage',
          path: fillPath(operationPath('sendMessage'), { conversationId }),
          body: { content: text, model, clientMessageId, regenerateAssistantMessageId: replaces },
        },
      });
      const ended = { ...turn, endedAt: Date.now() };
      setTurns(
        conversationId,
        turnsOf(conversationId).map((each) => (each === turn ? ended : each)),
      );
    },
  };
}
