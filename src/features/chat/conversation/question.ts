import type { AiMessage } from '@/core/contract/records/assistant';
import { findArrived } from '@/core/unsent';

/** What was asked, until its reply stands in the server's history. */
export interface Question {
  text: string;
  /** Names it to the server: asked again under the same one, it is answered and paid once. */
  clientMessageId: string;
  /** The newest messages that were there before it. */
  known: readonly string[];
  /** The reply that is to be written anew. The question stands in the history already. */
  replaces?: string;
}

/** How far a question has got. "unanswered": the server has it, and no reply to it yet. */
export type Fate = 'missing' | 'unanswered' | 'answered';

/** Looks a question up in the history, oldest first. `replyId` is how the server has named its reply, if it has. */
export function fateOf(
  { text, clientMessageId, known, replaces }: Question,
  replyId: string | null,
  history: readonly AiMessage[],
): Fate {
  if (replyId && history.some(({ id }) => id === replyId)) return 'answered';
  // Since its reply has begun, the conversation may have gone on elsewhere for more than a page.
  if (replyId && known.length > 0 && !history.some(({ id }) => known.includes(id))) return 'answered';
  // The reply that was to be written anew is there only as long as it has not been.
  if (replaces) return history.some(({ id }) => id === replaces) ? 'missing' : 'answered';
  const named = history.findIndex(({ id }) => id === clientMessageId);
  // A server may give it another name.
  const place =
    named >= 0
      ? named
      : findArrived(history, known, ({ role, content }) => role === 'user' && content === text);
  if (place < 0) return 'missing';
  return history.slice(place + 1).some(({ role }) => role !== 'user') ? 'answered' : 'unanswered';
}
