import {
  classifyFullscreenNavigation,
  type FullscreenMode,
  type FullscreenSessionEvent,
  reduceFullscreenFeedSession,
} from './fullscreenSession';

const MODES: FullscreenMode[] = ['inline', 'entering', 'fullscreen', 'portrait-override'];

test.each<[FullscreenSessionEvent, FullscreenMode[]]>([
  [{ type: 'physical-landscape' }, ['entering', 'entering', 'fullscreen', 'portrait-override']],
  [{ type: 'explicit-enter' }, ['entering', 'entering', 'fullscreen', 'entering']],
  [{ type: 'landscape-ready' }, ['inline', 'fullscreen', 'fullscreen', 'portrait-override']],
  [{ type: 'explicit-exit' }, ['inline', 'portrait-override', 'portrait-override', 'portrait-override']],
  [{ type: 'active-item-changed', itemId: '7' }, MODES],
  [{ type: 'physical-portrait' }, ['inline', 'inline', 'inline', 'inline']],
  [{ type: 'route-blur' }, ['inline', 'inline', 'inline', 'portrait-override']],
  [{ type: 'app-blur' }, ['inline', 'inline', 'inline', 'portrait-override']],
])('$type changes each mode as specified', (event, next) => {
  expect(MODES.map((mode) => reduceFullscreenFeedSession({ mode }, event).mode)).toEqual(next);
});

test.each([
  ['a long drag up', { dx: 32, dy: -49, vx: 0, vy: 0 }, 'next'],
  ['a drag too slanted for either axis', { dx: 32, dy: -48, vx: 0, vy: 0 }, null],
  ['a short fast flick up', { dx: 0, dy: -20, vx: 0, vy: -0.45 }, 'next'],
  ['a short slow drag up', { dx: 0, dy: -47, vx: 0, vy: -0.44 }, null],
  ['a drag down', { dx: 0, dy: 60, vx: 0, vy: 0 }, 'previous'],
  ['a drag left', { dx: -60, dy: 10, vx: 0, vy: 0 }, 'next-playlist'],
  ['a flick right', { dx: 20, dy: 0, vx: 0.5, vy: 0 }, 'previous-playlist'],
])('%s', (_, drag, navigation) => {
  expect(classifyFullscreenNavigation(drag)).toBe(navigation);
});
