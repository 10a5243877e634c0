import type { ArchiveItem, WatchProvider } from '@/core/contract/records/videos';
import { orderWatchSources, youtubePoster } from './videoLinks';

test.each<[string, WatchProvider | null, WatchProvider | null, string]>([
  ['bilibili youtube', 'youtube', 'bilibili', 'youtube bilibili'],
  ['youtube bilibili', null, 'bilibili', 'bilibili youtube'],
  ['bilibili youtube', null, null, 'bilibili youtube'],
])('%s, by default %s, preferably %s: %s', (given, defaultProvider, preferred, expected) => {
  const watchSources = given.split(' ').map((provider) => ({ provider }));
  const item = { watchSources, defaultProvider } as ArchiveItem;
  const order = orderWatchSources(item, preferred).map(({ provider }) => provider);
  expect(order.join(' ')).toBe(expected);
});

test('only a valid YouTube ID becomes part of the address of a poster', () => {
  expect(youtubePoster('n1ghtRain-M')).toBe('https://i.ytimg.com/vi/n1ghtRain-M/hqdefault.jpg');
  expect([null, '', '../other/im', 'n1ghtRain-M/'].map(youtubePoster)).toEqual([null, null, null, null]);
});
