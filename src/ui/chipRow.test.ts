import { activeChipScrollX, edgeFadeVisibility } from './chipRow';

test.each([
  ['the first chip', 16, 0],
  ['a chip in the middle', 500, 350],
  ['the last chip', 940, 640],
])('%s is scrolled to the middle, as far as the row allows', (_, x, offset) => {
  expect(activeChipScrollX({ x, width: 60 }, 360, 1000)).toBe(offset);
  expect(activeChipScrollX({ x, width: 60 }, 360, 300)).toBe(0);
});

test.each([
  [0, 361, ''],
  [0, 400, 'right'],
  [20, 400, 'left right'],
  [39.5, 400, 'left'],
])('offset %d in a row of width %d, on a screen of 360: more chips are %s', (offset, content, sides) => {
  const { left, right } = edgeFadeVisibility(offset, 360, content);
  expect([left && 'left', right && 'right'].filter(Boolean).join(' ')).toBe(sides);
});
