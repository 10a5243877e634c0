import {
  clampMessageImagePan,
  clampMessageImageScale,
  messageImageDoubleTapTarget,
  shouldDismissMessageImageFromEdge,
} from './imageGeometry';

test.each([
  [0.5, 1],
  [2.5, 2.5],
  [9, 4],
  [Number.POSITIVE_INFINITY, 1],
  [Number.NaN, 1],
])('a pinch to %d stays at %d', (wished, scale) => expect(clampMessageImageScale(wished)).toBe(scale));

test.each([
  [1, [300, -500], [0, 0]],
  [2, [300, -500], [200, -400]],
  [9, [9999, 9999], [600, 1200]],
  [2, [Number.NaN, 50], [0, 50]],
])('a picture at scale %d that is moved by %j stands at %j', (scale, [x = 0, y = 0], [left, top]) => {
  expect(clampMessageImagePan(scale, { x, y }, { width: 400, height: 800 })).toEqual({ x: left, y: top });
  expect(clampMessageImagePan(scale, { x, y }, { width: 0, height: 800 })).toEqual({ x: 0, y: 0 });
});

test('a double tap magnifies, and takes any magnification back', () => {
  expect([1, 1.01, 4].map(messageImageDoubleTapTarget)).toEqual([2, 1, 1]);
});

test.each([
  ['far enough', {}, true],
  ['beside the edge', { startX: 33 }, false],
  ['too steeply', { translationY: 110 }, false],
  ['not far enough', { translationX: 86 }, false],
  ['not far enough on a wider screen', { translationX: 110, viewportWidth: 500 }, false],
  ['flung', { translationX: 30, translationY: 0, velocityX: 800 }, true],
  ['flung too slowly', { translationX: 30, translationY: 0, velocityX: 699 }, false],
  ['to the left', { translationX: -130 }, false],
  ['over a magnified picture', { scale: 1.2 }, false],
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
