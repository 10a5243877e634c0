/*
 * Tests that repeating or regenerating a chat question does not duplicate stored messages, and
 * that conversations stay private to their user. It runs as one sequence against the same
 * conversation: each step compares the full message list with the one before, so the order of the
 * steps matters.
 */
import { callServer } from '@/core/callServer';
import type { AiMessage } from '@/core/contract/records/assistant';
import { createChatSend } from '@/core/streams/createChatSend';
import { startPhone } from '@/testing/phone';

const conversationId = 'one-line-a-day';

/**
 * Follows the cursor to the last page, where `nextCursor` is null, and joins the pages in the
 * order received.
 */
async function everyMessage(): Promise<AiMessage[]> {
  const messages: AiMessage[] = [];
  let cursor: string | undefined;
  do {
    const page = await callServer('listMessages', { params: { conversationId, cursor } });
    messages.push(...page.items);
    cursor = page.nextCursor ?? undefined;
  } while (cursor);
  return messages;
}

test('a repeated question is stored once, its reply can be regenerated, and other users see neither', async () => {
  const { app, signIn } = await startPhone({ user: 'lin' });
  const before = await everyMessage();
  // Counting distinct IDs also shows that no message is repeated across pages.
  expect(new Set(before.map(({ id }) => id)).size).toBe(120);

  const chat = createChatSend(app.chatStream);
  const ask = (text: string, clientMessageId: string, regenerateAssistantMessageId?: string) =>
    chat.send({
      text,
      clientMessageId,
      request: {
        operationId: 'sendMessage',
        path: `/api/v1/conversations/${conversationId}/messages`,
        body: { content: text, model: 'quill/river', clientMessageId, regenerateAssistantMessageId },
      },
    });
  // The reply breaks off. The second request has the same question ID.
  const askTwice = async (id: string, replacedId?: string) => {
    // The first attempt ends as "uncertain" because the client cannot tell whether the server
    // stored the question.
    expect(await ask('断开', id, replacedId)).toMatchObject({ status: 'uncertain' });
    expect(await ask('断开', id, replacedId)).toMatchObject({ status: 'done' });
  };
  await askTwice('q1');
  // The newest message comes first, so the reply precedes its question. Two attempts added just
  // these two messages.
  const [reply, question, ...rest] = await everyMessage();
  expect(question).toMatchObject({ id: 'q1', role: 'user', content: '断开' });
  expect(rest).toEqual(before);

  await askTwice('q2', reply?.id);
  const [regenerated, ...others] = await everyMessage();
  expect(regenerated?.id).not.toBe(reply?.id);
  // The new reply took the place of the old one, and no question "q2" was stored.
  expect(others).toEqual([question, ...before]);

  await signIn('zhou');
  await expect(everyMessage()).rejects.toMatchObject({ status: 404 });
  expect(await ask('短', 'q3')).toMatchObject({ status: 'error', errorStatus: 404 });
  // Runs as `zhou`. The conversations of `lin` must survive it, which the second page of the list
  // shows below.
  await callServer('deleteAllConversations');
  await signIn('lin');
  const list = await callServer('listConversations');
  expect(
    (await callServer('listConversations', { params: { cursor: list.nextCursor ?? '' } })).items,
  ).not.toEqual([]);
});
