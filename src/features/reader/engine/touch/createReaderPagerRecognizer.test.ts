import { READER_EDGE_RESERVATION } from './controls';
import { createReaderPagerRecognizer, type ReaderPagerState } from './createReaderPagerRecognizer';

const STATE: ReaderPagerState = {
  viewportWidth: 390,
  pageIndex: 3,
  pageCount: 10,
  previousChapterAvailable: false,
  inline: false,
  edgeReservation: READER_EDGE_RESERVATION,
  selectionActive: false,
  pinchActive: false,
  atomicBlockActive: false,
  screenReaderActive: false,
};

const SWIPE = { startX: 200, dx: -50, dy: 5, durationMs: 300 };
const PAN = { x: 150, translationX: -50, translationY: 5, velocityX: -166, velocityY: 16 };
const SCROLL = { startX: 200, dx: 5, dy: 40, durationMs: 300 };
const TAP = { x: 380, dx: 0, dy: 0, durationMs: 100 };

function open(state: Partial<ReaderPagerState> = {}) {
  const turns: string[] = [];
  const recognizer = createReaderPagerRecognizer({ ...STATE, ...state }, ({ action, verticalHint }) =>
    turns.push(verticalHint ? `${action} with a hint` : action),
  );
  return { recognizer, turns };
}

test('a swipe turns one page, whichever of its two ends comes first', () => {
  const { recognizer, turns } = open();
  recognizer.beginTouch();
  recognizer.end(PAN);
  recognizer.endFromTouch(SWIPE);
  recognizer.beginTouch();
  recognizer.endFromTouch(SWIPE);
  recognizer.end(PAN);
  expect(turns).toEqual(['next', 'next']);
});

test('a touch that was taken away may still end as a swipe, but once', () => {
  const { recognizer, turns } = open();
  recognizer.beginTouch();
  recognizer.cancelFromTouch({ ...SWIPE, dx: -5 });
  recognizer.end(PAN);
  recognizer.cancelFromTouch(SWIPE);
  expect(turns).toEqual(['none', 'next']);
});

test('a touch that a control took turns no page; the next one does', () => {
  const { recognizer, turns } = open();
  recognizer.beginTouch();
  recognizer.giveUpTouch();
  expect(recognizer.tapFromTouch(TAP)).toBe('none');
  recognizer.endFromTouch(SWIPE);
  recognizer.cancelFromTouch(SWIPE);
  recognizer.end(PAN);
  expect(turns).toEqual([]);
  recognizer.beginTouch();
  expect(recognizer.tapFromTouch(TAP)).toBe('next');
  recognizer.end(PAN);
  expect(turns).toEqual(['next']);
});

test('whoever scrolls is told once how to turn pages, and a swipe from the edge is left to the system', () => {
  const { recognizer, turns } = open();
  for (const touch of [SCROLL, SCROLL, { ...SWIPE, startX: 20, dx: 50 }]) {
    recognizer.beginTouch();
    recognizer.endFromTouch(touch);
  }
  expect(turns).toEqual(['none with a hint', 'none', 'none']);
});

test('a decision is made for the page that is shown now', () => {
  const { recognizer, turns } = open({ pageIndex: 9 });
  recognizer.end(PAN);
  const later: string[] = [];
  recognizer.sync({ ...STATE, pageIndex: 8 }, ({ action }) => later.push(action));
  recognizer.end(PAN);
  expect([turns, later]).toEqual([['boundary'], ['next']]);
});
