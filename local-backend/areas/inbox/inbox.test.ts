/*
 * Runs the inbox through callServer, as a signed-in sample user on a test phone. The first test is
 * one continuous story: later steps rely on the tickets and unread counts that earlier steps left
 * behind, so their order matters. The second checks that a platform conversation stays the same
 * thing whether it is read through the inbox or through messaging.
 */
import { callServer } from '@/core/callServer';
import type { InboxThread } from '@/core/contract/records/inbox';
import { services } from '@/core/services';
import { startPhone } from '@/testing/phone';

// The writers hand back the path they were given and store nothing, so a download can finish
// without a file system.
jest.mock('@/core/platform/files', () => ({
  writeCacheFile: async (path: string) => path,
  writeTemporaryFile: async (path: string) => path,
  async deleteCacheDirectory() {},
}));

test('threads are paged, files can be downloaded once, and the number of tickets is limited', async () => {
  const { signIn, server } = await startPhone({ user: 'lin' });
  const threads: InboxThread[] = [];
  let cursor: string | undefined;
  // The first request has no cursor; a null nextCursor becomes undefined and ends the loop.
  do {
    const page = await callServer('listInboxThreads', { params: { cursor } });
    threads.push(...page.items);
    cursor = page.nextCursor ?? undefined;
  } while (cursor);
  // A thread that appeared on two pages would make the set smaller than the list.
  expect(new Set(threads.map(({ id }) => id)).size).toBe(threads.length);
  const unread = async () => (await callServer('getInboxSummary')).unreadThreads;
  expect(await unread()).toBe(threads.filter(({ unreadCount }) => unreadCount > 0).length);

  const threadId = threads.find(({ title }) => title === '您要的资料')?.id ?? '';
  const files = async () =>
    (await callServer('listInboxMessages', { params: { threadId } })).items.flatMap(
      ({ attachments }) => attachments,
    );
  const [file] = await files();
  const download = () =>
    services().downloads.download({
      operationId: 'downloadInboxAttachment',
      path: { attachmentId: file?.id ?? '' },
      filename: 'a.txt',
      allowedContentTypes: ['application/octet-stream'],
      expectedTotalLength: file?.sizeBytes ?? 0,
    });
  await download();
  // The sample files are marked oneTime, so the second attempt is refused.
  await expect(download()).rejects.toMatchObject({ status: 410 });
  // The sample thread has two files, and downloading the first must leave the other ready.
  expect((await files()).map(({ status }) => status)).toEqual(['consumed', 'ready']);

  // The key comes from the subject's first character, so writing the same subject again repeats
  // the request with the same key and has to return the same thread.
  const write = (subject: string) =>
    callServer('createInboxThread', {
      body: { subject, bodyMd: '请看看。' },
      key: `ticket-${subject.charCodeAt(0)}`,
    });
  const { thread } = await write('一');
  expect((await write('一')).thread.id).toBe(thread.id);
  await write('二');
  // Lin's samples already contain one open ticket. With 一 and 二 that makes three, the limit for
  // open tickets, so this one is refused.
  await expect(write('三')).rejects.toMatchObject({ status: 429 });

  const before = await unread();
  await server.answerTicket({ to: 'lin', title: '一', text: '好了。', closes: true });
  // The ticket started with its single message read, so support's answer turns exactly one more
  // thread unread.
  expect(await unread()).toBe(before + 1);
  const reply = { params: { threadId: thread.id }, body: { bodyMd: '谢谢' } };
  await expect(callServer('createInboxMessage', reply)).rejects.toMatchObject({ status: 403 });
  await callServer('markAllInboxRead');
  expect(await unread()).toBe(0);

  await signIn('zhou');
  // Threads are looked up among the caller's own, so Lin's thread does not exist for Zhou.
  await expect(callServer('getInboxThread', { params: { threadId } })).rejects.toMatchObject({ status: 404 });
});

test('a conversation with the platform is also a thread, and counts once when it is unread', async () => {
  await startPhone({ user: 'lin' });
  const { items } = await callServer('listMessagingConversations', { params: { kind: 'platform' } });
  // A platform thread uses the conversation's ref as its id, so the same params serve both kinds
  // of call.
  const params = { conversationRef: items[0]?.ref ?? '', threadId: items[0]?.ref ?? '' };
  // The third number adds both summaries. If the inbox and messaging each counted the
  // conversation, marking it unread would raise the sum by two instead of one.
  const unread = async () => [
    (await callServer('getInboxThread', { params })).thread.unreadCount,
    (await callServer('getMessagingConversation', { params })).conversation.unreadCount,
    (await callServer('getInboxSummary')).unreadThreads +
      (await callServer('getMessagingSummary')).totalUnreadConversations,
  ];
  const [, , before = 0] = await unread();
  await callServer('markMessagingConversationUnread', { params });
  expect(await unread()).toEqual([1, 1, before + 1]);
  await callServer('markInboxThreadRead', { params });
  expect(await unread()).toEqual([0, 0, before]);

  await callServer('createInboxMessage', { params, body: { bodyMd: '明白了' } });
  const { messages } = await callServer('getMessagingConversation', { params });
  expect(messages.at(-1)).toMatchObject({ direction: 'self', content: { text: '明白了' } });
  const { thread } = await callServer('getInboxThread', { params });
  expect(thread).toMatchObject({ title: 'Quillspire 支持', preview: '明白了' });
  // The new message makes this the latest thread, so it has to come first in the list.
  expect((await callServer('listInboxThreads')).items[0]).toEqual(thread);
});
