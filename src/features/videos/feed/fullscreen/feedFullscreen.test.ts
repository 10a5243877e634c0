import { createFeedFullscreen, measureFeedPage } from './feedFullscreen';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

function openFeed(activeItemId: () => number | undefined = () => 7) {
  const fullscreen = createFeedFullscreen(activeItemId);
  return { fullscreen, mode: () => fullscreen.view.getState().mode };
}

test('rotating the phone opens and closes fullscreen, but after closing it with a button only once the phone was in portrait', () => {
  const { fullscreen, mode } = openFeed();
  const { sensor } = fullscreen;
  sensor.onEnter('clockwise');
  expect(fullscreen.view.getState()).toEqual({ mode: 'entering', rotation: 'clockwise' });
  fullscreen.allow(true, true);
  expect(mode()).toBe('fullscreen');
  sensor.onExit();
  expect(mode()).toBe('inline');

  fullscreen.enterFeedFullscreen('explicit');
  fullscreen.allow(true, true);
  fullscreen.exitFeedFullscreen('explicit');
  sensor.onEnter('clockwise');
  expect(mode()).toBe('portrait-override');
  sensor.onPortrait();
  sensor.onEnter('clockwise');
  expect(mode()).toBe('entering');
});

test('fullscreen needs a video, and closes when the user leaves the feed', () => {
  const { fullscreen, mode } = openFeed();
  fullscreen.enterFeedFullscreen('explicit');
  fullscreen.allow(false, true);
  expect(mode()).toBe('inline');
  const empty = openFeed(() => undefined);
  expect(empty.fullscreen.enterFeedFullscreen('explicit')).toBe(false);
  expect(empty.mode()).toBe('inline');
});

function closeFullscreen() {
  const { fullscreen } = openFeed();
  fullscreen.enterFeedFullscreen('explicit');
  fullscreen.allow(true, true);
  fullscreen.exitFeedFullscreen('explicit');
  return fullscreen;
}

test.each<[string, (fullscreen: ReturnType<typeof closeFullscreen>) => void, boolean]>([
  ['only the layout has moved the list', () => {}, false],
  ['the user drags the list', (fullscreen) => fullscreen.startDrag(), true],
  ['the list was scrolled back before', (fullscreen) => fullscreen.reanchor(7), true],
  ['the time limit of the anchor has passed', () => jest.advanceTimersByTime(1200), true],
  ['the anchor was visible again before', (fullscreen) => fullscreen.mayFollow(7, true), true],
])('after fullscreen, another video is in view when %s', (_, before, isFollowed) => {
  const fullscreen = closeFullscreen();
  before(fullscreen);
  expect(fullscreen.mayFollow(8, true)).toBe(isFollowed);
});

test('while fullscreen is open, no visible row changes the active video', () => {
  const { fullscreen } = openFeed();
  fullscreen.enterFeedFullscreen('explicit');
  fullscreen.allow(true, true);
  jest.advanceTimersByTime(5000);
  fullscreen.startDrag();
  expect(fullscreen.mayFollow(8, true)).toBe(false);
});

test('pages keep their size while fullscreen is open', () => {
  const page = { top: 60, width: 390, height: 700, containerHeight: 700 };
  const screen = { y: 0, width: 390, height: 844 };
  expect(measureFeedPage(page, screen, true)).toEqual({ ...page, containerHeight: 844 });
  expect(measureFeedPage(page, screen, false)).toEqual({
    top: 0,
    width: 390,
    height: 844,
    containerHeight: 844,
  });
});
