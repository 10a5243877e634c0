import { createStore } from 'zustand/vanilla';
import type { PageChatMessage } from '@/core/contract/records/pageChat';
import { whenPersonLeaves } from '@/core/session/personSteps';
import { isUnderWay } from '@/core/streams/chatSend';
import type { ChatSend } from '@/core/streams/createChatSend';

/** A question about a page and its reply, until the server's history holds both. */
export interface PageTurn {
  id: string;
  userId: string;
  page: string;
  question: string;
  reply: ChatSend['store'];
  /** Null while the page has no conversation. */
  conversationId: string | null;
  /** How many messages the conversation had before. */
  before: number;
}

interface PageTurns {
  turns: readonly PageTurn[];
}

/** They outlive the sheet: an answer that is being written is there when it opens again. */
export const pageTurnsStore = createStore<PageTurns>(() => ({ turns: [] }));

const keepTurns = (keeps: (turn: PageTurn) => boolean) =>
  pageTurnsStore.setState(({ turns }) => ({ turns: turns.filter(keeps) }));

whenPersonLeaves({
  after(userId, { lapsed }) {
    if (!lapsed) keepTurns((turn) => turn.userId !== userId);
  },
});

export const addTurn = (turn: PageTurn): void =>
  pageTurnsStore.setState(({ turns }) => ({ turns: [...turns, turn] }));

export const changeTurn = (id: string, change: Partial<PageTurn>): void =>
  pageTurnsStore.setState(({ turns }) => ({
    turns: turns.map((turn) => (turn.id === id ? { ...turn, ...change } : turn)),
  }));

/** For the sheet that closes. */
export const forgetEndedTurns = (): void => keepTurns(({ reply }) => isUnderWay(reply.getState()));

/** Of one person about one page. */
export const turnsOf = ({ turns }: PageTurns, userId: string | null | undefined, page: string): PageTurn[] =>
  turns.filter((turn) => turn.userId === userId && turn.page === page);

export const conversationIn = (turns: readonly PageTurn[]): string | null =>
  turns.findLast(({ conversationId }) => conversationId)?.conversationId ?? null;

/** What the history, oldest first, has of a question. */
export function fateOf(
  { question, before }: Pick<PageTurn, 'question' | 'before'>,
  history: readonly PageChatMessage[],
): 'missing' | 'unanswered' | 'answered' {
  const since = history.slice(before);
  const place = since.findIndex(({ role, content }) => role === 'user' && content === question);
  if (place < 0) return 'missing';
  return since.slice(place + 1).some(({ role }) => role !== 'user') ? 'answered' : 'unanswered';
}
