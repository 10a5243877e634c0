import { act } from 'react-test-renderer';
import { fetchPublicVideos } from '@/features/videos/archive/archiveApi';
import { startPhone } from '@/testing/phone';
import { renderHook } from '@/testing/renderHook';
import type { SamplePerson } from '../../../../local-backend/accounts';
import { useArticleBody } from './useArticleBody';

const FREE = 'kettle-7m30';
const MEMBERS = 'n1ghtRain-M';

async function open(videoId: string, person?: SamplePerson, status?: number) {
  const phone = await startPhone({ person });
  const [item] = (await fetchPublicVideos({ q: videoId })).items;
  if (!item) throw new Error(`the archive has no ${videoId}`);
  if (status) await phone.server.fault({ on: 'getVideoArchiveScript', status, times: 9 });
  const read = () => renderHook(() => useArticleBody(item), undefined);
  const article = await read();
  await article.settled();
  return { ...phone, article, read };
}

test.each<[string, SamplePerson | undefined, number | undefined, string]>([
  [FREE, undefined, undefined, 'to copy'],
  [MEMBERS, undefined, undefined, 'after a sign-in'],
  [FREE, 'lin', undefined, 'to save from'],
  [MEMBERS, 'lin', undefined, 'to save from'],
  [FREE, 'lin', 503, 'in place of another'],
  [FREE, 'lin', 403, 'not at all'],
  [MEMBERS, 'lin', 503, 'not at all'],
])(
  '%s can be read by %s, while the server answers with %s, %s',
  async (videoId, person, status, expected) => {
    const { article } = await open(videoId, person, status);
    const { body, source, isSubstitute } = article.result;
    const outcome = () => {
      if (source === 'login-required') return 'after a sign-in';
      if (!body) return 'not at all';
      if (isSubstitute) return 'in place of another';
      return body.captureContext ? 'to save from' : 'to copy';
    };
    expect(outcome()).toBe(expected);
  },
);

test('a text stays while its reader signs in, and while the server has it no more', async () => {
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

test('a text that was taken back is not read on from memory', async () => {
  const { article, read, server } = await open(MEMBERS, 'lin');
  expect(article.result.body).toBeDefined();
  await article.unmount();
  await server.fault({ on: 'getVideoArchiveScript', status: 404, times: 9 });
  const again = await read();
  await again.settled();
  expect(again.result.body).toBeUndefined();
});
