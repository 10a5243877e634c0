import { act } from 'react';
import { fetchPublicVideos } from '@/features/videos/archive/archiveApi';
import { startPhone } from '@/testing/phone';
import { renderHook } from '@/testing/renderHook';
import type { SampleUser } from '../../../../local-backend/accounts';
import { useArticleBody } from './useArticleBody';

const FREE = 'kettle-7m30';
const MEMBERS = 'n1ghtRain-M';

async function open(videoId: string, user?: SampleUser, status?: number) {
  const phone = await startPhone({ user });
  const [item] = (await fetchPublicVideos({ q: videoId })).items;
  if (!item) throw new Error(`the archive has no ${videoId}`);
  if (status) await phone.server.fault({ on: 'getVideoArchiveScript', status, times: 9 });
  const read = () => renderHook(() => useArticleBody(item), undefined);
  const article = await read();
  await article.settled();
  return { ...phone, article, read };
}

test.each<[string, SampleUser | undefined, number | undefined, string]>([
  [FREE, undefined, undefined, 'without excerpts'],
  [MEMBERS, undefined, undefined, 'after a sign-in'],
  [FREE, 'lin', undefined, 'with excerpts'],
  [MEMBERS, 'lin', undefined, 'with excerpts'],
  [FREE, 'lin', 503, 'from the public file instead'],
  [FREE, 'lin', 403, 'not at all'],
  [MEMBERS, 'lin', 503, 'not at all'],
])(
  'article %s for user %s, with server status %s, can be read: %s',
  async (videoId, user, status, expected) => {
    const { article } = await open(videoId, user, status);
    const { body, source, isSubstitute } = article.result;
    const outcome = () => {
      if (source === 'login-required') return 'after a sign-in';
      if (!body) return 'not at all';
      if (isSubstitute) return 'from the public file instead';
      return body.captureContext ? 'with excerpts' : 'without excerpts';
    };
    expect(outcome()).toBe(expected);
  },
);

test('a text stays during a sign-in, and while the server fails', async () => {
  const { article, read, server, signIn } = await open(FREE);
  const before = article.results.length;
  await act(() => signIn('lin'));
  await article.settled();
  expect(article.result.body?.captureContext).toBeDefined();
  expect(article.results.slice(before).filter(({ body }) => !body)).toEqual([]);

  await server.fault({ on: 'getVideoArchiveScript', status: 503, times: 9 });
  await act(() => article.result.reload('quietly'));
  await article.settled();
  expect(article.result.query.isError).toBe(true);
  expect(article.result.body?.captureContext).toBeDefined();

  await article.unmount();
  expect((await read()).result.body?.captureContext).toBeDefined();
});

test('a withdrawn text is not shown from the cache', async () => {
  const { article, read, server } = await open(MEMBERS, 'lin');
  expect(article.result.body).toBeDefined();
  await article.unmount();
  await server.fault({ on: 'getVideoArchiveScript', status: 404, times: 9 });
  const again = await read();
  await again.settled();
  expect(again.result.body).toBeUndefined();
});
