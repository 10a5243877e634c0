import type { NotesContextBundle, StudySendBody } from '@/core/contract/records/noteQuestions';
import { fillPath } from '@/core/operations';
import { newIdempotencyKey } from '@/core/operations/idempotencyKey';
import { operationPath, services } from '@/core/services';
import { type ChatSendState, isUnderWay } from '@/core/streams/chatSend';
import { createChatSend } from '@/core/streams/createChatSend';

interface StudyQuestion extends Pick<NotesContextBundle, 'conversationId' | 'bundleId'> {
  bundleReceipt: string;
  userText: string;
  model: string;
}

/** Whether the server may have a reply, or be writing one, that has not arrived. */
export const mayBeAnswered = ({ status, errorStatus }: ChatSendState): boolean =>
  status === 'uncertain' || status === 'aborted' || errorStatus === 429;

/** Questions about one bundle of notes, one at a time. Nothing is sent again by itself. */
export function createStudyConversation() {
  const chat = createChatSend(services().chatStream);
  let latest: { conversationId: string; body: StudySendBody } | null = null;

  /** Sends the latest question as it is. The server answers it once, however often it comes. */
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
    /** Resolves when the reply has ended; to null when nothing was sent. */
    async send({ conversationId, bundleId, bundleReceipt, userText: typed, model }: StudyQuestion) {
      const state = chat.store.getState();
      const userText = typed.trim();
      if (!userText || isUnderWay(state)) return null;
      // The same words again would be answered and paid a second time.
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
