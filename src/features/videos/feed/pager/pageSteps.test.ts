import { createWheelSteps, stepOfDrag } from './pageSteps';

const momentumOf = (size: number) => Array.from({ length: 60 }, (_, index) => size * 0.93 ** index);

test.each([
  ['one notch of a wheel', [120], 16, 1],
  ['three quick notches', [120, 120, 120], 60, 1],
  ['four slow notches', [120, 120, 120, 120], 300, 4],
  ['a wheel that is turned for two seconds without a pause', Array(21).fill(100), 100, 6],
  ['a strong swipe on a touch pad', [4, 40, 160, ...momentumOf(300)], 16, 1],
  ['a swipe down and one up', [...momentumOf(200), ...momentumOf(-200)], 16, 0],
])('%s', (_, deltas, everyMs, pages) => {
  const step = createWheelSteps();
  expect(deltas.reduce((sum, delta, index) => sum + step(delta, 1000 + index * everyMs), 0)).toBe(pages);
});

test.each([
  ['a fast flick up', 30, -550, 40, 1],
  ['a flick down', 0, 60, 120, -1],
  ['a flick to the side', 90, 40, 60, 0],
  ['a finger that hardly moves', 0, -4, 10, 0],
  ['a slow short drag', 0, -200, 1500, 0],
  ['a slow long drag', 0, 400, 2000, -1],
])('%s', (_, dx, dy, durationMs, step) => {
  expect(stepOfDrag(dx, dy, durationMs, 700)).toBe(step);
});
