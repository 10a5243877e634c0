import { nextIndex, previousIndex } from './queueOrder';

type Place = Parameters<typeof nextIndex>[0];

/** Four tracks, "abcd", in a round that begins with the first one. */
const FOUR: Place = {
  length: 4,
  index: 0,
  first: 0,
  repeat: 'none',
  shuffle: false,
  isSkipped: () => false,
};
const nameOf = (index: number | null) => (index === null ? 'end' : 'abcd'[index]);
const skip = (names: string) => (index: number) => names.includes('abcd'.charAt(index));

test.each<[string, Partial<Place>, string]>([
  ['the following track', { index: 1 }, 'c'],
  ['the end after the last track', { index: 3 }, 'end'],
  ['the end when only skipped tracks are left', { index: 1, isSkipped: skip('cd') }, 'end'],
  ['the first track after the last one of a round that began in the middle', { index: 3, first: 2 }, 'a'],
  ['the end before the track with which that round began', { index: 1, first: 2 }, 'end'],
  ['the first track after the last one with repeat', { index: 3, repeat: 'all' }, 'a'],
  [
    'the only track that is not skipped, with repeat',
    { index: 1, repeat: 'all', isSkipped: skip('acd') },
    'b',
  ],
  [
    'the end when all tracks are skipped, also with repeat',
    { repeat: 'all', isSkipped: skip('abcd') },
    'end',
  ],
  ['the same track when it is repeated, also with shuffle', { index: 1, repeat: 'one', shuffle: true }, 'b'],
  ['another track when the repeated one is skipped', { index: 1, repeat: 'one', isSkipped: skip('bc') }, 'd'],
  ['another track after the last one with shuffle', { index: 3, shuffle: true }, 'a'],
])('next is %s', (_, place, expected) => {
  expect(nameOf(nextIndex({ ...FOUR, ...place }, 0))).toBe(expected);
});

test.each([
  ['', 'cda'],
  ['d', 'ca'],
  ['acd', 'b'],
])('shuffle without "%s" chooses each other track from b', (skipped, expected) => {
  const place = { ...FOUR, index: 1, shuffle: true, isSkipped: skip(skipped) };
  const chosen = [0, 0.2, 0.4, 0.6, 0.8, 0.999].map((random) => nameOf(nextIndex(place, random)));
  expect([...new Set(chosen)].join('')).toBe(expected);
});

test.each<[string, Partial<Place>, string]>([
  ['the track before, also with shuffle', { index: 2, shuffle: true }, 'b'],
  ['the same track at the beginning of the round', { index: 0 }, 'a'],
  ['the last track from the first one of a round that began in the middle', { index: 0, first: 2 }, 'd'],
  ['the last track from the first one with repeat', { index: 0, repeat: 'all' }, 'd'],
  ['a track that is not skipped', { index: 2, isSkipped: skip('b') }, 'a'],
])('previous is %s', (_, place, expected) => {
  expect(nameOf(previousIndex({ ...FOUR, ...place }))).toBe(expected);
});
