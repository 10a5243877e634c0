/*
 * Checks the pure playlist functions with one small manifest and two tables. The manifest mixes a
 * track without audio, a skipped one, and missing or empty titles and episodes, so rows, queue and
 * summary can be compared on the same input.
 */
import { buildQueue, buildRows, formatTotalDuration, needsPlaylistRefresh, summarize } from './playlist';

const track = (id: string, more = {}) => ({ id, audioUrl: `https://files.example/${id}.m4a`, ...more });

test('the list and its summary leave out skipped tracks, and the queue includes them', () => {
  const manifest = {
    brand: { nameZh: '静澜' },
    trackCount: 6,
    tracks: [
      track('a', { title: '晨钟', episode: 12, durationSec: 200 }),
      track('silent', { audioUrl: '' }),
      track('skipped', { durationSec: 3600 }),
      track('b', { titleLines: ['雨落', '', '屋檐'], episode: 0 }),
      track('c', { title: '', titleLines: ['潮汐'], episode: 7, durationSec: 3700 }),
    ],
  };
  const rows = buildRows({
    manifest,
    skippedTrackIds: ['skipped'],
    newTrackIds: ['b'],
    currentTrackId: 'c',
  });
  // The queue is built without skipped IDs. It still lacks "silent", whose empty URL cannot be
  // played, while "c" keeps its empty title because only a missing title is replaced.
  const queue = buildQueue(manifest);

  expect(queue.map(({ id, title, subtitle }) => [id, title, subtitle])).toEqual([
    ['a', '晨钟', '静澜'],
    ['skipped', '未命名曲目', '静澜'],
    ['b', '雨落屋檐', '静澜'],
    ['c', '', '静澜'],
  ]);
  expect(rows.map(({ id }) => id)).toEqual(['a', 'b', 'c']);
  expect(rows).toMatchObject([
    { episodeLabel: 'ep012', episodeDisplayLabel: '12', titleLines: ['晨钟'], durationLabel: '3:20' },
    {
      episodeLabel: '',
      episodeDisplayLabel: '—',
      title: '雨落屋檐',
      titleLines: ['雨落', '屋檐'],
      isNew: true,
    },
    { episodeLabel: 'ep007', titleLines: ['潮汐'], durationLabel: '61:40', isPlaying: true },
  ]);
  // 200 s and 3700 s, with nothing for "b", make 3900 s, which is 65 minutes.
  expect(summarize(manifest, ['skipped']).summaryLabel).toBe('3 首 · 1 小时 5 分');
});

test.each([
  [0, '0 分'],
  [90, '2 分'],
  [3569, '59 分'],
  [3570, '1 小时'],
  [7199, '2 小时'],
  [7260, '2 小时 1 分'],
])('%d seconds are shown as %s', (seconds, text) => {
  expect(formatTotalDuration(seconds)).toBe(text);
});

test.each([
  [{ trackCount: 1, latestTrackId: 'a' }, false],
  [{ latestTrackId: '' }, false],
  [{ trackCount: 2, latestTrackId: 'a' }, true],
  [{ trackCount: 1, latestTrackId: 'b' }, true],
])('the status %j makes a list of one track stale: %s', (status, expected) => {
  expect(needsPlaylistRefresh({ trackCount: 1, tracks: [track('a')] }, status)).toBe(expected);
});
