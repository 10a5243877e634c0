import AsyncStorage from '@react-native-async-storage/async-storage';
import { QueryObserver } from '@tanstack/react-query';
import { persistQueryClientRestore, persistQueryClientSave } from '@tanstack/react-query-persist-client';
import { DEVICE_KEYS } from '@/core/storage/keys';
import { createPersistOptions } from './persistence';
import { clearUserQueries, createAppQueryClient, removeUserQueries } from './queryClient';
import { type OperationQueryKey, queryKeys } from './queryKeys';
import { refetchAfterSessionRefresh } from './refetchAfterSessionRefresh';

test('the order of parameters makes no difference for a key', () => {
  expect(queryKeys.public('listPublicVideos', { b: 1, a: null, c: undefined })).toEqual(
    queryKeys.public('listPublicVideos', { a: null, b: 1 }),
  );
  expect(queryKeys.user('ann', 'getMe')).toEqual(queryKeys.user('ann', 'getMe', { none: undefined }));
});

test('a sign-out removes all user data and cancels running requests', async () => {
  const queryClient = createAppQueryClient();
  const publicKey = queryKeys.public('listPublicVideos');
  queryClient.setQueryData(publicKey, ['video']);
  queryClient.setQueryData(queryKeys.user('ann', 'getMe'), { id: 'ann' });
  let signal: AbortSignal | undefined;
  const fetching = queryClient.fetchQuery({
    queryKey: queryKeys.user('ann', 'listNotes'),
    queryFn: (context) => {
      signal = context.signal;
      return new Promise(() => {});
    },
  });
  const ended = expect(fetching).rejects.toThrow();
  await removeUserQueries(queryClient);
  await ended;
  expect(signal?.aborted).toBe(true);
  expect(
    queryClient
      .getQueryCache()
      .getAll()
      .map(({ queryKey }) => queryKey),
  ).toEqual([publicKey]);
  queryClient.clear();
});

test('clearing the cache keeps only what is on the screen, and refetches that', async () => {
  const queryClient = createAppQueryClient();
  const [shown, unseen] = [queryKeys.user('ann', 'getMe'), queryKeys.user('ann', 'listNotes')];
  queryClient.setQueryData(shown, 'old');
  queryClient.setQueryData(unseen, 'old');
  const stop = new QueryObserver(queryClient, { queryKey: shown, queryFn: () => 'new' }).subscribe(() => {});
  await clearUserQueries(queryClient);
  expect([shown, unseen].map((queryKey) => queryClient.getQueryData(queryKey))).toEqual(['new', undefined]);
  stop();
  queryClient.clear();
});

test('a refreshed session refetches public pages that were loaded without it', async () => {
  const queryClient = createAppQueryClient();
  const reads: [OperationQueryKey, unknown][] = [
    [queryKeys.user('ann', 'getWikiPage'), 'for signed-out users'],
    [queryKeys.user('ann', 'getMe'), 'for ann'],
    [queryKeys.public('listPublicVideos'), 'for all'],
  ];
  const stops = reads.map(([queryKey, data]) => {
    queryClient.setQueryData(queryKey, data);
    return new QueryObserver(queryClient, { queryKey, queryFn: () => 'refetched' }).subscribe(() => {});
  });
  await refetchAfterSessionRefresh(queryClient);
  expect(reads.map(([queryKey]) => queryClient.getQueryData(queryKey))).toEqual([
    'refetched',
    'for ann',
    'for all',
  ]);
  for (const stop of stops) stop();
  queryClient.clear();
});

test('only public records survive a restart, and only in the same build', async () => {
  const queryClient = createAppQueryClient();
  queryClient.setQueryData(queryKeys.public('getPublicRuntimeConfig'), ['policy']);
  queryClient.setQueryData(queryKeys.public('listPublicComments'), ['comment']);
  queryClient.setQueryData(queryKeys.public('listPublicVideos', { q: 'what worries me' }), {
    pages: [],
    pageParams: [],
  });
  queryClient.setQueryData(queryKeys.user('ann', 'getPublicRuntimeConfig'), ['private']);
  await persistQueryClientSave(createPersistOptions(queryClient, '1.25.0:build-1'));
  queryClient.clear();

  const restoreInto = async (buster: string) => {
    const restored = createAppQueryClient();
    await persistQueryClientRestore(createPersistOptions(restored, buster));
    const data = restored.getQueriesData({}).map(([, value]) => value);
    restored.clear();
    return data;
  };
  expect(await restoreInto('1.25.0:build-1')).toEqual([['policy']]);
  expect(await restoreInto('1.25.0:build-2')).toEqual([]);
  expect(await AsyncStorage.getItem(DEVICE_KEYS.queryCache)).toBeNull();
});

test('data that was stored while the clock was ahead counts as old', async () => {
  const queryKey = queryKeys.public('getPublicRuntimeConfig');
  const before = createAppQueryClient();
  before.setQueryData(queryKey, ['policy'], { updatedAt: Date.now() + 3_600_000 });
  await persistQueryClientSave(createPersistOptions(before, 'build'));
  const after = createAppQueryClient();
  await persistQueryClientRestore(createPersistOptions(after, 'build'));
  expect(await after.fetchQuery({ queryKey, queryFn: () => ['new policy'], staleTime: 60_000 })).toEqual([
    'new policy',
  ]);
  before.clear();
  after.clear();
});

test('data and its date survive failed refetches, unless it is too long for the device', async () => {
  const [short, long, tooLong] = ['a', 'b', 'c'].map((name) =>
    queryKeys.public('getPublicRuntimeConfig', { name }),
  ) as [OperationQueryKey, OperationQueryKey, OperationQueryKey];
  let device = createAppQueryClient();
  device.setQueryData(tooLong, '字'.repeat(700_000), { updatedAt: Date.now() });
  device.setQueryData(long, '字'.repeat(590_000), { updatedAt: Date.now() - 2000 });
  device.setQueryData(short, ['policy'], { updatedAt: Date.now() - 1000 });
  const seenAt = device.getQueryState(short)?.dataUpdatedAt;

  for (const _start of [1, 2, 3]) {
    const failing = { queryKey: short, queryFn: () => Promise.reject(new Error('down')), staleTime: 0 };
    await expect(device.fetchQuery(failing)).rejects.toThrow('down');
    await persistQueryClientSave(createPersistOptions(device, 'build'));
    device.clear();
    device = createAppQueryClient();
    await persistQueryClientRestore(createPersistOptions(device, 'build'));
    expect(device.getQueryState(short)).toMatchObject({
      data: ['policy'],
      dataUpdatedAt: seenAt,
      status: 'success',
    });
  }
  expect(device.getQueryData(long)).toHaveLength(590_000);
  expect(device.getQueryData(tooLong)).toBeUndefined();
  device.clear();
});

test('stored data that does not fit the contract is discarded', async () => {
  const [playlist, pages] = [queryKeys.public('getZenMusicPlaylist'), queryKeys.public('listPublicVideos')];
  const written = createAppQueryClient();
  written.setQueryData(playlist, { tracks: [{ id: 'a', audioUrl: 'a.m4a' }, { id: null }, null] });
  written.setQueryData(pages, { pages: [{ items: 'none' }], pageParams: [1] });
  await persistQueryClientSave(createPersistOptions(written, 'build'));
  written.clear();

  const restored = createAppQueryClient();
  await persistQueryClientRestore(createPersistOptions(restored, 'build'));
  expect(restored.getQueryData(playlist)).toEqual({
    trackCount: 0,
    tracks: [{ id: 'a', audioUrl: 'a.m4a' }],
  });
  expect(restored.getQueryData(pages)).toBeUndefined();
  restored.clear();
});

test('after much browsing, the data for the next start is still stored', async () => {
  const written = createAppQueryClient();
  const page = (id: number) => ({
    page: 1,
    totalPages: 1,
    items: [{ id, title: '字'.repeat(60_000), publishedAt: '2026-01-01T00:00:00Z' }],
  });
  const catalogue = queryKeys.public('listPublicVideos', { page: 1, pageSize: 20 });
  written.setQueryData(catalogue, page(0), { updatedAt: 1_000 });
  const series = (id: number) => queryKeys.public('listPublicVideos', { playlistId: id });
  for (let id = 1; id <= 36; id += 1) {
    written.setQueryData(series(id), { pages: [page(id)], pageParams: [1] }, { updatedAt: Date.now() + id });
  }
  await persistQueryClientSave(createPersistOptions(written, 'build'));
  written.clear();
  const restored = createAppQueryClient();
  await persistQueryClientRestore(createPersistOptions(restored, 'build'));
  const isKept = (key: OperationQueryKey) => restored.getQueryData(key) !== undefined;
  expect([catalogue, series(36), series(1)].map(isKept)).toEqual([true, true, false]);
  restored.clear();
});
