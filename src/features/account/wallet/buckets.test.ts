import { bucketFill } from './buckets';

test.each([
  [120, 500, 0.24],
  [700, 500, 1],
  [-5, 500, 0],
  [5, 0, null],
  [5, null, null],
])('%p credits of %p fill %p of the bar', (value, allowance, fill) => {
  expect(bucketFill({ value, allowance })).toBe(fill);
});
