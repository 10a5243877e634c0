import { createDoubleTap } from '@/ui/press/doubleTap';
import { formatBadge } from './formatBadge';

test.each([
  [-1, null],
  [0, null],
  [99, '99'],
  [100, '99+'],
])('the badge for %d shows %s', (count, text) => expect(formatBadge(count)).toBe(text));

test('only a quick second press on the same tab is a double tap, and so is every further one', () => {
  const isDoubleTap = createDoubleTap<string>();
  const presses = [
    ['zen', 1000, false],
    ['zen', 1300, false],
    ['zen', 1599, true],
    ['zen', 1800, true],
    ['me', 1900, false],
    ['zen', 2000, false],
  ] as const;
  for (const [tab, at, expected] of presses) expect([at, isDoubleTap(tab, at)]).toEqual([at, expected]);
});
