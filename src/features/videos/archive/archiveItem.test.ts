import type { QueryKey } from '@tanstack/react-query';
import { queryKeys } from '@/core/cache/queryKeys';
import { startPhone } from '@/testing/phone';
import { renderHook } from '@/testing/renderHook';
import { fetchPublicVideos } from './archiveApi';
import { useArchiveItem } from './archiveItem';
import { catalogOptions } from './archiveQueries';

async function open(id: string, { listAgeMs }: { listAgeMs?: number } = {}) {
  const { app, server } = await startPhone();
  if (listAgeMs !== undefined) {
    const page = await fetchPublicVideos();
    const cache = (queryKey: QueryKey, title: string, updatedAt: number) => {
      const items = page.items.map((item) => ({ ...item, title }));
      app.queryClient.setQueryData(queryKey, { ...page, items }, { updatedAt });
    };
    cache(queryKeys.public('listPublicVideos', { page: 1 }), '更旧的题目', Date.now() - 2 * listAgeMs);
    cache(catalogOptions.queryKey, '旧题目', Date.now() - listAgeMs);
    await server.clearRequests();
  }
  const view = await renderHook(useArchiveItem, id);
  await view.settled();
  await view.unmount();
  const titles = [...new Set(view.results.map(({ data }) => (data === null ? null : data?.title)))];
  return { titles, requests: (await server.requests()).length };
}

const TITLE = '庄周梦蝶：醒来以后先笑一笑';

test.each<[string, string, { listAgeMs?: number }, unknown[], number]>([
  ['in a list that has just loaded', '645', { listAgeMs: 1000 }, ['旧题目'], 0],
  ['in a stale list, which may lack its text', '645', { listAgeMs: 90_000 }, ['旧题目', TITLE], 1],
  ['not in the cache', '645', {}, [undefined, TITLE], 1],
  ['requested by its YouTube ID', 'yuyan-00045', {}, [undefined, TITLE], 1],
  ['requested by an invalid ID', 'yuyan', {}, [null], 0],
])('an item that is %s', async (_, id, options, titles, requests) => {
  expect(await open(id, options)).toEqual({ titles, requests });
});

test('a missing item is searched for on all pages', async () => {
  const { titles, requests } = await open('99999');
  expect(titles).toEqual([undefined, null]);
  expect(requests).toBeGreaterThan(5);
});
