import type { NotesContextBundle, StudySendBody } from '@/core/contract/records/noteQuestions';
import { newIdempotencyKey } from '@/core/operations/idempotencyKey';
import { fillPath } from '@/core/operations/pathGuard';
import { operationPath, services } from '@/core/services';
import { type ChatSendState, isInProgress } from '@/core/streams/chatSend';
import { createChatSend } from '@/core/streams/createChatSend';

interface StudyQuestion extends Pick<NotesContextBundle, 'conversationId' | 'bundleId'> {
  bundleReceipt: string;
  userText: string;
  model: string;
}

/** The server may have a reply, or still be writing one, that the app has not received. */
export const mayBeAnswered = ({ status, errorStatus }: ChatSendState): boolean =>
  status === 'uncertain' || status === 'aborted' || errorStatus === 429;

/** Sends questions about one bundle of notes, one at a time. Never retries by itself. */
export function createStudyConversation() {
  const chat = createChatSend(services().chatStream);
  let latest: { conversationId: string; body: StudySendBody } | null = null;

  /** Sends the latest question. A retry has the same ID, so that the server answers and charges it only once. */
  async function replay(): Promise<ChatSendState | null> {
    if (!latest) return null;
    const { conversationId, body } = latest;
    return chat.send({
      text: body.userText,
      clientMessageId: body.clientMessageId,
      request: {
        operationId: 'sendStudyConversationMessage',
        path: fillPath(operationPath('sendStudyConversationMessage'), { conversationId }),
        body,
      },
    });
  }

  return {
    store: chat.store,
    stop: chat.stop,
    replay,
    /** Resolves to the state at the end of the reply, or to null when nothing was sent. */
    async send({ conversationId, bundleId, bundleReceipt, userText: typed, model }: StudyQuestion) {
      const state = chat.store.getState();
      const userText = typed.trim();
      if (!userText || isInProgress(state)) return null;
      // Sent as a new question, the same text would be answered and paid again.
      if (mayBeAnswered(state) && latest?.body.userText === userText) return replay();
      latest = {
        conversationId,
        body: {
          schemaVersion: 'study-conversation-send-v1',
          clientMessageId: newIdempotencyKey(),
          userText,
          inputDerivations: [],
          model,
          sendMode: 'initial_with_context',
          studyContext: { bundleId, bundleReceipt },
        },
      };
      return replay();
    },
  };
}

export type StudyConversation = ReturnType<typeof createStudyConversation>;
