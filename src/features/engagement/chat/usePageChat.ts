import { useEffect } from 'react';
import { useStore } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import { createStore } from 'zustand/vanilla';
import { encodePageRef, type PageRef } from '@/core/content/pageRef';
import type { PageChatMessage } from '@/core/contract/records/pageChat';
import { useUserQuery } from '@/core/serverQueries';
import { usePrincipal } from '@/core/services';
import { initialSendState, isUnderWay } from '@/core/streams/chatSend';
import {
  conversationIn,
  fateOf,
  forgetEndedTurns,
  type PageTurn,
  pageTurnsStore,
  turnsOf,
} from './pageTurns';

const NOTHING = createStore(() => initialSendState);
const NO_MESSAGES: readonly PageChatMessage[] = [];

/** One of the messages under a page. A reply is of this visit, and the server's history does not have it yet. */
export type PageChatRow = { id: string } & (
  | { kind: 'message'; role: string; text: string }
  | { kind: 'reply'; turn: PageTurn }
);

function rowsOf(history: readonly PageChatMessage[], turns: readonly PageTurn[]): PageChatRow[] {
  const rows: PageChatRow[] = history.map(({ role, content }, index) => ({
    id: String(index),
    kind: 'message',
    role,
    text: content,
  }));
  for (const turn of turns) {
    const fate = fateOf(turn, history);
    if (fate === 'answered') continue;
    // In the place that the history will give them.
    const id = () => String(rows.length);
    if (fate === 'missing') rows.push({ id: id(), kind: 'message', role: 'user', text: turn.question });
    rows.push({ id: id(), kind: 'reply', turn });
  }
  return rows;
}

/** What whoever is here has asked about a page, and what was answered. */
export function usePageChat(page: PageRef) {
  const userId = usePrincipal();
  const key = encodePageRef(page);
  const turns = useStore(
    pageTurnsStore,
    useShallow((state) => turnsOf(state, userId, key)),
  );
  useEffect(() => forgetEndedTurns, []);

  const options = useUserQuery('getPageChatOptions');
  const list = useUserQuery('listPageChatConversations', { params: page, staleTime: 0 });
  const conversationId = conversationIn(turns) ?? list.data?.conversations[0]?.id;
  const history = useUserQuery('listPageChatConversationMessages', {
    params: { conversationId: conversationId ?? '' },
    enabled: conversationId !== undefined,
    staleTime: 0,
  });
  const isBusy = useStore(turns.at(-1)?.reply ?? NOTHING, isUnderWay);

  const slug = options.data?.defaultPersonaSlug;
  const persona = options.data?.personas.find((each) => each.persona.slug === slug)?.persona;
  return {
    userId,
    assistant: persona?.name ?? slug,
    rows: rowsOf(history.data?.messages ?? NO_MESSAGES, turns),
    hasAsked: turns.length > 0,
    isBusy,
    isReading: list.isFetching || history.isFetching,
    /** Nothing of what was said before is there. */
    hasFailed: list.data ? history.isError && !history.data : list.isError,
  };
}
