import { randomUUID } from 'node:crypto';
import { callServer } from '@/core/callServer';
import { startPhone } from '@/testing/phone';

test('the pages of a conversation have no gaps or duplicates, and each user has separate settings', async () => {
  const { signIn, server } = await startPhone({ user: 'lin' });
  const ref = await server.writeMessages({ from: 'zhou', to: 'lin', texts: ['在吗'] });
  const params = { conversationRef: ref };
  const ids: string[] = [];
  let cursor: string | undefined;
  do {
    const page = await callServer('listMessagingMessages', { params: { ...params, cursor } });
    ids.unshift(...page.items.map(({ id }) => id));
    cursor = page.nextCursor ?? undefined;
  } while (cursor);
  expect(ids.length).toBeGreaterThan(95);
  expect(new Set(ids).size).toBe(ids.length);

  const read = async () =>
    (await callServer('getMessagingConversation', { params })).conversation.unreadCount;
  expect(await read()).toBe(1);
  const [first, last] = [ids[0] as string, ids.at(-1) as string];
  await callServer('markMessagingConversationRead', { params, body: { throughMessageId: last } });
  await callServer('markMessagingConversationRead', { params, body: { throughMessageId: first } });
  expect(await read()).toBe(0);

  const send = (clientMessageId: string, key = clientMessageId) =>
    callServer('sendMessagingMessage', { params, body: { body: '在', clientMessageId }, key });
  const id = randomUUID();
  const [one, again] = await Promise.all([send(id), send(id)]);
  expect(again.message.id).toBe(one.message.id);
  await expect(send(id, randomUUID())).rejects.toMatchObject({ status: 409 });
  await callServer('clearMessagingConversationForCaller', { params });
  expect((await callServer('listMessagingMessages', { params })).items).toEqual([]);

  await signIn('zhou');
  const { items } = await callServer('listMessagingMessages', { params });
  expect(items.filter(({ content }) => content.text === '在')).toHaveLength(1);
  expect(items.at(-1)?.direction).toBe('peer');
  expect((await callServer('getMessagingSummary')).totalUnreadConversations).toBe(151);

  await signIn('shen');
  await expect(callServer('listMessagingMessages', { params })).rejects.toMatchObject({ status: 404 });
});
