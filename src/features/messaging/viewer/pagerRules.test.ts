import {
  type DragAxis,
  messageImageAxisLock,
  messageImageDragDirection,
  messageImagePagerClaimsGesture,
  messageImageSingleTapOutcome,
} from './pagerRules';

test.each([
  ['none', 5, -7, 'none'],
  ['none', 8, -8, 'x'],
  ['none', 3, 9, 'y'],
  ['y', 50, 0, 'y'],
  ['none', Number.NaN, 9, 'y'],
] satisfies [DragAxis, number, number, DragAxis][])(
  'a drag on axis %s that has moved %d and %d is on axis %s',
  (axis, x, y, locked) => {
    expect(messageImageAxisLock(axis, x, y)).toBe(locked);
  },
);

test.each([
  [1, 40, 9, true],
  [1, 20, 9, false],
  [1, 20, -9, true],
  [1.5, 40, 9, false],
])('at scale %d, from %d by %d, a drag turns pages: %s', (scale, startX, translationX, claims) => {
  expect(messageImagePagerClaimsGesture({ scale, startX, translationX })).toBe(claims);
});

test.each([
  [-101, 0, 1],
  [-100, 0, 0],
  [101, 0, -1],
  [-40, -301, 1],
  [-40, 900, 0],
  [-150, 900, 1],
  [0, -900, 0],
])('a drag that ends after %d at a speed of %d turns %d pages', (translationX, velocityX, direction) => {
  expect(messageImageDragDirection({ translationX, velocityX, viewportWidth: 400 })).toBe(direction);
});

test('a tap closes the viewer only when there is nothing left to undo', () => {
  const outcomes = [
    { padOpen: true, inertia: true, scale: 3 },
    { padOpen: false, inertia: true, scale: 3 },
    { padOpen: false, inertia: false, scale: 3 },
    { padOpen: false, inertia: false, scale: 1 },
  ].map(messageImageSingleTapOutcome);
  expect(outcomes).toEqual(['swallow', 'stop-inertia', 'reset-zoom', 'close']);
});
