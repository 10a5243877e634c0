import { callServer } from '@/core/callServer';
import type { PageRef } from '@/core/content/pageRef';
import type { PublicComment } from '@/core/contract/records/engagement';
import { type Phone, startPhone } from '@/testing/phone';
import { renderHook } from '@/testing/renderHook';
import { useCommentReplies, useComments } from './commentLists';
import { blockCommentAuthor, deleteComment, unblockCommentAuthor, updateComment } from './commentWrites';
import { likesStore, pressLike, withLike } from './likes';
import { beginEdit, beginReply, leaveComment, sendWriting, writeText, writingIn } from './writing';

const PAGE: PageRef = { surface: 'archive', pageId: 'caomu-00048' };

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ person: 'lin' });
});

const openOrder = async (order: 'hot' | 'new') => {
  const list = await renderHook((sort: 'hot' | 'new') => useComments(PAGE, sort), order);
  await list.until(({ query }) => query.isSuccess);
  return list;
};
const by = (comments: PublicComment[], name: string) =>
  comments.find(({ author }) => author.displayName === name) as PublicComment;

test('a comment that stands on two pages is shown once', async () => {
  const list = await openOrder('new');
  while (list.result.query.hasNextPage) {
    const { length } = list.result.comments;
    list.result.query.fetchNextPage();
    await list.until(({ comments }) => comments.length > length);
  }
  const ids = list.result.comments.map(({ id }) => id);
  expect(ids.length).toBeGreaterThan(45);
  expect(new Set(ids).size).toBe(ids.length);
});

test('what is changed, deleted or blocked is so in both orders and among the replies', async () => {
  const [hot, latest] = [await openOrder('hot'), await openOrder('new')];
  const own = by(hot.result.comments, '林间');
  const replies = await renderHook(useCommentReplies, own.id);
  const [reply] = (await replies.until((result) => result.replies.length)).replies as [PublicComment];

  writeText(PAGE, '新的');
  const fresh = await sendWriting(PAGE);
  expect((await latest.until(({ comments }) => comments[0]?.id === fresh.id)).comments).toHaveLength(21);
  await updateComment(fresh.id, '改过了');
  await latest.until(({ comments }) => comments[0]?.body === '改过了');

  await blockCommentAuthor(reply, 'block');
  await replies.until((result) => result.replies.length === 0);
  for (const list of [hot, latest]) await list.until(({ comments }) => !by(comments, '周游'));
  await unblockCommentAuthor(reply.id, 'unblock');
  await replies.until((result) => result.replies.length === 1);
  for (const list of [hot, latest]) await list.until(({ comments }) => by(comments, '周游'));

  await deleteComment(PAGE, own.id, 'delete');
  for (const list of [hot, latest]) {
    await list.until(({ comments }) => comments.find(({ id }) => id === own.id)?.status === 'deleted');
  }
  // Somebody else's device was faster.
  await deleteComment(PAGE, own.id, 'delete again');
});

test('what others did meanwhile shows once something is written, whether the server takes it or not', async () => {
  const latest = await openOrder('new');
  const own = by(latest.result.comments, '林间');
  const shown = new Set(latest.result.comments.map(({ id }) => id));
  await phone.server.fillWithComments({ pageRef: PAGE, count: 1 });
  writeText(PAGE, '新的');
  const fresh = await sendWriting(PAGE);
  await latest.until(({ comments }) => comments.some(({ id }) => id !== fresh.id && !shown.has(id)));

  await callServer('deleteComment', { params: { commentId: own.id }, key: 'elsewhere' });
  beginReply(PAGE, own);
  writeText(PAGE, '答一句');
  await expect(sendWriting(PAGE)).rejects.toMatchObject({ status: 404 });
  await latest.until(({ comments }) => comments.find(({ id }) => id === own.id)?.status === 'deleted');
});

test('quick presses on a heart end as the last one meant, and a refused one is taken back', async () => {
  const comment = by((await openOrder('hot')).result.comments, '周游');
  const shown = () => withLike(comment, likesStore.getState()[comment.id]);
  const pressed = pressLike(comment);
  expect(shown()).toMatchObject({ likedByMe: true, likeCount: comment.likeCount + 1 });
  pressLike(comment);
  pressLike(comment);
  await pressed;
  expect(shown().likedByMe).toBe(true);
  await phone.server.fault({ on: 'unlikeComment', status: 500 });
  await pressLike(comment);
  expect(shown()).toMatchObject({ likedByMe: true, likeCount: comment.likeCount + 1 });
});

const typed = () => writingIn(PAGE).text;

test('a text is sent once however often its answer is lost, and what is typed meanwhile stays', async () => {
  writeText(PAGE, ' 雪 ');
  await phone.server.fault({ on: 'createComment', times: 2, drop: 'answer' });
  await expect(sendWriting(PAGE)).rejects.toMatchObject({ kind: 'network' });
  expect(typed()).toBe(' 雪 ');
  const sending = sendWriting(PAGE);
  writeText(PAGE, '雪停了');
  await sending;
  expect(typed()).toBe('雪停了');

  writeText(PAGE, '雪');
  await sendWriting(PAGE);
  expect(typed()).toBe('');
  const posted = (await phone.server.commentsOn(PAGE)).filter(
    ({ body }) => body.includes('雪') && body.length < 3,
  );
  expect(posted).toHaveLength(2);
});

test('nothing that was typed is lost to an answer or a change, and none of it is left for somebody else', async () => {
  const list = await openOrder('hot');
  const comment = by(list.result.comments, '林间');
  await list.unmount();
  writeText(PAGE, '写到一半');
  beginReply(PAGE, comment);
  expect(typed()).toBe('写到一半');
  beginEdit(PAGE, comment);
  expect(typed()).toBe(comment.body);
  leaveComment(PAGE);
  expect(typed()).toBe('写到一半');

  await phone.server.expireAccessTokens();
  await phone.server.revokeRefreshTokens();
  await expect(sendWriting(PAGE)).rejects.toMatchObject({ status: 401 });
  await phone.signIn('lin');
  expect(typed()).toBe('写到一半');
  await phone.signIn('zhou');
  expect(typed()).toBe('');
});
