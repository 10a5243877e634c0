import { clampSeekPosition, formatVideoTime, seekPositionForX, videoSeekBand } from './seekControl';

test('a touch on the track means a moment of the video', () => {
  expect([-10, 150, 450].map((x) => seekPositionForX(x, 300, 120))).toEqual([0, 60, 120]);
  const unknown = [
    seekPositionForX(150, 0, 120),
    seekPositionForX(150, 300, 0),
    seekPositionForX(Number.NaN, 300, 120),
    clampSeekPosition(10, Number.POSITIVE_INFINITY),
  ];
  expect(unknown).toEqual([null, null, null, null]);
});

test.each([
  [0, '0:00'],
  [59.9, '0:59'],
  [61, '1:01'],
  [600, '10:00'],
  [3725, '1:02:05'],
  [-5, '0:00'],
  [Number.NaN, '0:00'],
])('%d seconds read as %s', (seconds, text) => {
  expect(formatVideoTime(seconds)).toBe(text);
});

test('the seek band reaches from the foot of the picture to the end of the caption line', () => {
  const frame = { frameTop: 100, frameHeight: 200, captionLineHeight: 22, minTouchTarget: 48 };
  expect(videoSeekBand({ ...frame, captionTop: 304 })).toEqual({ top: 252, height: 74, trackBottom: 26 });
  expect(videoSeekBand({ ...frame, captionTop: null })).toEqual({ top: 252, height: 72, trackBottom: 24 });
  expect(videoSeekBand({ ...frame, captionTop: 200 })).toEqual({ top: 252, height: 48, trackBottom: 0 });
  expect(videoSeekBand({ ...frame, frameHeight: 300, captionTop: null }).top).toBe(340);
});
