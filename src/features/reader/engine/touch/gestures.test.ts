import { READER_EDGE_RESERVATION, readerEdgeReservation } from './controls';
import {
  readerMarginTapIntent,
  readerNavigationAction,
  readerShouldShowVerticalHint,
  readerShouldYieldToSystemEdge,
  readerSwipeIntent,
} from './gestures';
import { pinchPreviewFontSize, snapReaderFontSize } from './pinch';

const IDLE = {
  selectionActive: false,
  pinchActive: false,
  atomicBlockActive: false,
  screenReaderActive: false,
};

test.each([
  ['that is long enough', { dx: -46.8, dy: 10 }, 'next'],
  ['that is too short', { dx: -46.7 }, 'none'],
  ['that is diagonal', { dx: 60, dy: 60 }, 'none'],
  ['that is short but fast', { dx: 5, vx: -0.55, vy: 0.1 }, 'next'],
  ['that is short and slow', { dx: 5, vx: -0.54 }, 'none'],
  ['that returns quickly', { dx: 50, vx: -1 }, 'previous'],
  ['before the page has a size', { dx: -60, viewportWidth: 0 }, 'none'],
  ['while text is selected', { dx: -60, selectionActive: true }, 'none'],
])('a swipe %s', (_, swipe, intent) => {
  const still = { dx: 0, dy: 0, vx: 0, vy: 0, viewportWidth: 390 };
  expect(readerSwipeIntent({ ...IDLE, ...still, ...swipe })).toBe(intent);
});

test.each([
  ['in the left margin', { x: 100 }, 'previous'],
  ['in the right margin', { x: 300 }, 'next'],
  ['in the middle', { x: 200 }, 'none'],
  ['on an open table', { x: 100, atomicBlockActive: true }, 'none'],
])('a tap %s', (_, tap, intent) => {
  expect(readerMarginTapIntent({ ...IDLE, viewportWidth: 400, ...tap })).toBe(intent);
});

test.each([
  ['android', 24, 1, 0, true],
  ['android', 24.5, 1, 0, false],
  ['android', 376, -1, 5, true],
  ['android', 10, 0, 0, false],
  ['ios', 10, 5, 0, true],
  ['ios', 10, 5, 1, false],
  ['ios', 390, -5, 0, false],
])(
  'on %s, a swipe from %d by %d on page %d belongs to the system: %s',
  (platform, startX, dx, pageIndex, yields) => {
    const reservation = readerEdgeReservation(platform);
    expect(readerShouldYieldToSystemEdge({ reservation, startX, dx, pageIndex, viewportWidth: 400 })).toBe(
      yields,
    );
  },
);

test.each([
  ['previous', 0, {}, 'boundary'],
  ['previous', 0, { previousChapterAvailable: true }, 'previous'],
  ['previous', 0, { inline: true }, 'close'],
  ['previous', 0, { inline: true, edgeCloseWidth: READER_EDGE_RESERVATION.edgeCloseWidth }, 'boundary'],
  ['next', 3, {}, 'next'],
  ['next', 4, {}, 'boundary'],
] as const)('"%s" on page %d with %j', (intent, pageIndex, more, action) => {
  const place = { intent, pageIndex, pageCount: 5, startX: 10, inline: false };
  expect(readerNavigationAction({ ...place, ...more })).toBe(action);
});

test('the scroll hint, and text sizes during a pinch', () => {
  const hint = (dx: number, dy: number) =>
    readerShouldShowVerticalHint({ ...IDLE, dx, dy, alreadyShown: false });
  expect([hint(8, 10), hint(8.1, 10), hint(0, 8)]).toEqual([true, false, false]);
  expect([15, 22, 30].map((size) => snapReaderFontSize(size, [14, 16, 18, 20, 24, 28, 32]))).toEqual([
    14, 20, 28,
  ]);
  expect([1.25, 0.5, 2, Number.NaN].map((scale) => pinchPreviewFontSize(24, 1, scale, 14, 32))).toEqual([
    30, 14, 32, 24,
  ]);
});
