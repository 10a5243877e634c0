import {
  clampMessageImagePan,
  clampMessageImageScale,
  containedMessageImage,
  messageImageDoubleTapTarget,
  messageImageMaxScale,
  shouldDismissMessageImageFromEdge,
} from './imageGeometry';

test.each([
  [0.5, 1],
  [2.5, 2.5],
  [9, 4],
  [Number.POSITIVE_INFINITY, 1],
  [Number.NaN, 1],
])('a pinch to %d is limited to %d', (wished, scale) => expect(clampMessageImageScale(wished)).toBe(scale));

test.each([
  [1, [300, -500], [0, 0]],
  [2, [300, -500], [200, -400]],
  [9, [9999, 9999], [600, 1200]],
  [2, [Number.NaN, 50], [0, 50]],
])('an image at scale %d that is moved by %j ends at %j', (scale, [x = 0, y = 0], [left, top]) => {
  expect(clampMessageImagePan(scale, { x, y }, { width: 400, height: 800 })).toEqual({ x: left, y: top });
  expect(clampMessageImagePan(scale, { x, y }, { width: 0, height: 800 })).toEqual({ x: 0, y: 0 });
});

test('a double tap enlarges the image, or resets it when it is enlarged', () => {
  expect([1, 1.01, 4].map((scale) => messageImageDoubleTapTarget(scale))).toEqual([2, 1, 1]);
});

test('a long screenshot can be enlarged until it is readable, and an enlarged image does not leave the screen', () => {
  const screen = { width: 400, height: 800 };
  const long = containedMessageImage({ width: 1000, height: 20_000 }, screen);
  expect(long).toEqual({ width: 40, height: 800 });
  expect(messageImageDoubleTapTarget(1, long, screen)).toBe(10);
  expect(messageImageMaxScale(long, screen)).toBe(20);
  expect(clampMessageImagePan(4, { x: 500, y: -9999 }, screen, long)).toEqual({ x: 0, y: -1200 });
  expect(clampMessageImagePan(20, { x: 500, y: -9999 }, screen, long)).toEqual({ x: 200, y: -7600 });

  const wide = containedMessageImage({ width: 4000, height: 3000 }, screen);
  expect(messageImageMaxScale(wide, screen)).toBe(4);
  expect(clampMessageImagePan(2, { x: 500, y: 500 }, screen, wide)).toEqual({ x: 200, y: 0 });
});

test.each([
  ['far enough', {}, true],
  ['started too far from the edge', { startX: 33 }, false],
  ['too steeply', { translationY: 110 }, false],
  ['not far enough', { translationX: 86 }, false],
  ['not far enough on a wider screen', { translationX: 110, viewportWidth: 500 }, false],
  ['short but fast', { translationX: 30, translationY: 0, velocityX: 800 }, true],
  ['short and slow', { translationX: 30, translationY: 0, velocityX: 699 }, false],
  ['to the left', { translationX: -130 }, false],
  ['over an enlarged image', { scale: 1.2 }, false],
  ['before the screen is measured', { viewportWidth: Number.NaN }, true],
])('a swipe from the edge: %s', (_, change, closes) => {
  const swipe = {
    startX: 32,
    translationX: 130,
    translationY: 20,
    velocityX: 0,
    viewportWidth: 360,
    scale: 1,
  };
  expect(shouldDismissMessageImageFromEdge({ ...swipe, ...change })).toBe(closes);
});
