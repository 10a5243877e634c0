import { personNow } from '@/core/services';
import { DEVICE_KEYS } from '@/core/storage/keys';
import { createFields, type SentText } from '@/core/unsent';
import type { Question } from './question';

/** What is written in conversations, and what was asked there, until it is known what has become of it. */
const fields = createFields({ key: DEVICE_KEYS.questionDrafts, texts: ['text'], person: personNow });

export interface AskedQuestion extends Question {
  /**
   * "sent": nobody knows yet. Otherwise the question has not got through, and stands in the field again or
   * above it.
   */
  standing: SentText<'text'>['standing'];
}

/** For a conversation that is gone. */
export const forgetQuestions = (conversationId: string) =>
  fields.changeField(conversationId, () => ({ draft: undefined, sent: [] }));

/** For when every conversation is gone. */
export const { forgetAll: forgetAllQuestions } = fields;

/** The key of a question names it to the server, so that it is answered and paid once. */
const asQuestion = ({ draft, known, standing }: SentText<'text'>): AskedQuestion => ({
  text: draft.text.trim(),
  clientMessageId: draft.key,
  known: known ?? [],
  standing,
});

/** What a person is writing and asking in a conversation, over restarts too. */
export function useQuestionDraft(userId: string, conversationId: string) {
  const { draft, sent } = fields.useField(userId, conversationId);
  const asked = sent
    // Another text in the field is another question.
    .filter(({ standing, draft: { key } }) => standing !== 'field' || key === draft?.key)
    .map(asQuestion);

  /** `before` are the newest messages that are there. */
  function goOut(key: string | undefined, before: readonly string[]): Question | null {
    const field = key && fields.goOut(conversationId, key, before);
    const question = field ? field.sent.find((each) => each.draft.key === key) : undefined;
    return question ? asQuestion(question) : null;
  }

  return {
    text: draft?.text ?? '',
    asked,
    changeText: (text: string) => fields.write(conversationId, text ? { text } : null),
    /** Empties the field. The same question again has the same name. */
    ask: (before: readonly string[]) => goOut(fields.sendOut(conversationId)?.draft.key, before),
    /** Asks once more what stands above the field. */
    askAgain(key: string, before: readonly string[]) {
      fields.sendAgain(conversationId, key);
      return goOut(key, before);
    },
    /** The question has not got through. */
    takeBack: (key: string, error: unknown) => fields.comeBack(conversationId, key, error),
    /** The question has its answer, also when it stands in the field again. */
    settle(key: string) {
      fields.forget(conversationId, key);
      if (fields.get(conversationId)?.key === key) fields.write(conversationId, null);
    },
    /** What waits above the field. */
    returned: {
      sent: sent.filter(({ standing }) => standing === 'above'),
      takeIn: (key: string) => fields.takeIn(conversationId, key),
      putAway: (key: string) => fields.forget(conversationId, key),
    },
  };
}
