import { createWheelSteps } from './wheelSteps';

const throwOf = (size: number) => Array.from({ length: 60 }, (_, index) => size * 0.93 ** index);

test.each([
  ['one notch of a wheel', [120], 16, 1],
  ['three quick notches', [120, 120, 120], 60, 1],
  ['four slow notches', [120, 120, 120, 120], 300, 4],
  ['a wheel that is turned on and on for two seconds', Array(21).fill(100), 100, 6],
  ['a hard throw on a touch pad', [4, 40, 160, ...throwOf(300)], 16, 1],
  ['a throw down and one up', [...throwOf(200), ...throwOf(-200)], 16, 0],
])('%s', (_, deltas, everyMs, pages) => {
  const step = createWheelSteps();
  expect(deltas.reduce((sum, delta, index) => sum + step(delta, 1000 + index * everyMs), 0)).toBe(pages);
});
