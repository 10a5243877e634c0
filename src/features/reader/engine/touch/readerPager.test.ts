import { READER_EDGE_RESERVATION } from './controls';
import { createReaderPagerRecognizer, type ReaderPagerState } from './readerPager';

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

const SWIPE = { x: 150, translationX: -50, translationY: 5, velocityX: -166, velocityY: 16 };
const SCROLL = { x: 205, translationX: 5, translationY: 40, velocityX: 16, velocityY: 133 };
const FROM_EDGE = { ...SWIPE, x: 70, translationX: 50, velocityX: 166 };

test('a touch turns at most one page, and scrolling shows the hint only once', () => {
  const recognizer = createReaderPagerRecognizer();
  const last = { ...STATE, pageIndex: 9 };
  expect(
    [
      recognizer.end(SWIPE, STATE),
      recognizer.end(SWIPE, last),
      recognizer.tap(380, STATE),
      recognizer.tap(380, last),
      recognizer.tap(200, STATE),
      recognizer.end(SCROLL, STATE),
      recognizer.end(SCROLL, STATE),
      recognizer.end(FROM_EDGE, STATE),
    ].map(({ action, verticalHint }) => (verticalHint ? `${action} with a hint` : action)),
  ).toEqual(['next', 'boundary', 'next', 'boundary', 'none', 'none with a hint', 'none', 'none']);
});
