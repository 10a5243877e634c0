import {
  clampSeekPosition,
  formatVideoTime,
  seekPositionForX,
  seekTouchIntent,
  videoSeekArea,
} from './seekControl';
import { touchInView } from './seekTouch.web';

test('a touch on the track is converted to a position in the video', () => {
  expect([-10, 150, 450].map((x) => seekPositionForX(x, 300, 120))).toEqual([0, 60, 120]);
  const unknown = [
    seekPositionForX(150, 0, 120),
    seekPositionForX(150, 300, 0),
    seekPositionForX(Number.NaN, 300, 120),
    clampSeekPosition(10, Number.POSITIVE_INFINITY),
  ];
  expect(unknown).toEqual([null, null, null, null]);
});

test('a drag along the bar seeks, and a drag across it scrolls the list', () => {
  const moves = [
    [3, 0],
    [-4, 2],
    [5, 9],
    [2, 10],
    [-12, 12],
  ] as const;
  expect(moves.map(([dx, dy]) => seekTouchIntent(dx, dy))).toEqual([null, 'seek', null, 'leave', 'seek']);
});

test('in browsers, touches on a rotated bar are converted', () => {
  const bar = { width: 600, height: 48 };
  const screenPoint = { x: 8, y: 150 };
  expect(touchInView({ x: 150, y: 8 }, bar)).toEqual({ x: 150, y: 8 });
  expect(touchInView(screenPoint, bar, 'clockwise')).toEqual({ x: 150, y: 40 });
  expect(touchInView(screenPoint, bar, 'counter-clockwise')).toEqual({ x: 450, y: 8 });
});

test.each([
  [0, '0:00'],
  [59.9, '0:59'],
  [61, '1:01'],
  [600, '10:00'],
  [3725, '1:02:05'],
  [-5, '0:00'],
  [Number.NaN, '0:00'],
])('%d seconds are shown as %s', (seconds, text) => {
  expect(formatVideoTime(seconds)).toBe(text);
});

test('the seek area extends from the lower part of the video to the end of the caption line', () => {
  const frame = { frameTop: 100, frameHeight: 200, captionLineHeight: 22, minTouchTarget: 48 };
  expect(videoSeekArea({ ...frame, captionTop: 304 })).toEqual({ top: 252, height: 74, trackBottom: 26 });
  expect(videoSeekArea({ ...frame, captionTop: null })).toEqual({ top: 252, height: 72, trackBottom: 24 });
  expect(videoSeekArea({ ...frame, captionTop: 200 })).toEqual({ top: 252, height: 48, trackBottom: 0 });
  expect(videoSeekArea({ ...frame, frameHeight: 300, captionTop: null }).top).toBe(340);
});
