import {
  type AdjacentVideos,
  adjacentVideosAfter,
  adjacentVideosAfterSwipe,
  isBufferLow,
} from './adjacentVideos';

/** Returns the state after the player has reported these buffer lengths one after the other. */
function applyReports(start: AdjacentVideos, bufferedSecs: number[], remainingSec: number) {
  let [state, lowReports, previousSec] = [start, 0, 0];
  for (const bufferedSec of bufferedSecs) {
    lowReports = isBufferLow({ bufferedSec, remainingSec }, previousSec) ? lowReports + 1 : 0;
    state = adjacentVideosAfter(state, { bufferedSec, remainingSec }, lowReports);
    previousSec = bufferedSec;
  }
  return state;
}

test.each<[string, AdjacentVideos, number[], AdjacentVideos, number]>([
  ['wait until the active one has a sufficient buffer', 'waiting', [0, 1, 3], 'waiting', 600],
  ['load as soon as it has one', 'waiting', [0, 2, 5], 'loading', 600],
  ['load when the rest of it is buffered', 'waiting', [0, 2], 'loading', 2],
  ['stop before its buffer is empty', 'loading', [4.2, 3.8, 3.4, 3], 'stopped', 600],
  ['stop when it stalls', 'loading', [0.2, 0.5, 0.8], 'stopped', 600],
  ['do not start again when its buffer has grown', 'loading', [1, 1, 0, 6, 6], 'stopped', 600],
  ['load again when the rest of it is buffered', 'stopped', [3, 3, 3], 'loading', 3],
  ['continue after a seek', 'loading', [6, 0, 1, 2, 3, 4], 'loading', 600],
  ['continue at its end', 'loading', [1.48, 0.98, 0.48], 'loading', 1],
])('the videos next to the active one %s', (_name, start, bufferedSecs, end, remainingSec) => {
  expect(applyReports(start, bufferedSecs, remainingSec)).toBe(end);
});

test('after a swipe on a fast connection, adjacent videos load at once, unless the new active video has a small buffer', () => {
  expect(adjacentVideosAfterSwipe('loading', true)).toBe('loading');
  expect(adjacentVideosAfterSwipe('stopped', true)).toBe('waiting');
  expect(adjacentVideosAfterSwipe('stopped', false)).toBe('loading');
  const after = (bufferedSec: number) =>
    adjacentVideosAfter('loading', { bufferedSec, remainingSec: 600 }, null);
  expect([0, 3, 5].map(after)).toEqual(['waiting', 'waiting', 'loading']);
});
