import {
  type ContentRotation,
  decideSensorFullscreen,
  deviceTurnFromGravity,
  rotatedInsets,
  rotatedStageStyle,
  rotateGestureToLayer,
} from './gravityRotation';

test.each([
  [7, 0, 'clockwise'],
  [-7, -9, 'counter-clockwise'],
  [6.9, -9, 'upright'],
  [0, -6.9, 'unknown'],
  [0, 9.8, 'unknown'],
])('gravity at x %d, y %d reads as %s', (x, y, turn) => {
  expect(deviceTurnFromGravity({ x, y })).toBe(turn);
});

const RIGHT = { x: 9.8, y: 0 };
const LEFT = { x: -9.8, y: 0 };
const UPRIGHT = { x: 0, y: -9.8 };
const FLAT = { x: 0, y: 0 };

/** Holds the phone in one position after the other, and applies the sensor's decisions. */
function hold(
  samples: { x: number; y: number }[],
  start: { fullscreen?: boolean; overridden?: boolean } = {},
) {
  let { fullscreen = false, overridden = false } = start;
  let rotation: ContentRotation = 'counter-clockwise';
  let state = { armed: false };
  return samples.map((sample) => {
    const turn = deviceTurnFromGravity(sample);
    const next = decideSensorFullscreen({ turn, fullscreen, rotation, overridden, state });
    state = next.state;
    const { decision } = next;
    if (decision.kind === 'enter') fullscreen = true;
    if (decision.kind === 'exit') fullscreen = false;
    if (decision.kind === 'portrait') overridden = false;
    if ('rotation' in decision) rotation = decision.rotation;
    return 'rotation' in decision ? `${decision.kind} ${decision.rotation}` : decision.kind;
  });
}

test.each([
  [
    'rotating the phone opens, rotates and closes fullscreen',
    {},
    [UPRIGHT, LEFT, FLAT, RIGHT, RIGHT, UPRIGHT, UPRIGHT],
    ['none', 'enter clockwise', 'none', 'rotate counter-clockwise', 'none', 'exit', 'none'],
  ],
  [
    'fullscreen that was opened with a button closes only after landscape and then portrait',
    { fullscreen: true },
    [UPRIGHT, RIGHT, UPRIGHT],
    ['none', 'none', 'exit'],
  ],
  [
    'fullscreen that was closed with a button does not open again before portrait',
    { overridden: true },
    [RIGHT, FLAT, UPRIGHT, RIGHT],
    ['none', 'none', 'portrait', 'enter counter-clockwise'],
  ],
])('%s', (_, start, samples, decisions) => {
  expect(hold(samples, start)).toEqual(decisions);
});

test('after fullscreen was closed with a button, it can be opened with one in portrait', () => {
  const upright = { turn: 'upright', rotation: 'clockwise' } as const;
  const closed = { ...upright, fullscreen: false, overridden: true, state: { armed: true } };
  const { state } = decideSensorFullscreen(closed);
  const opened = { ...upright, fullscreen: true, overridden: false, state };
  expect(decideSensorFullscreen(opened).decision.kind).toBe('none');
});

test('the rotated content fills the screen, and its insets and drags are converted', () => {
  const screen = { width: 390, height: 844 };
  const box = { width: 844, height: 390, left: -227, top: 227 };
  expect(rotatedStageStyle({ container: screen, window: screen, rotation: 'clockwise' })).toMatchObject(box);
  const unmeasured = { width: 0, height: 0 };
  expect(rotatedStageStyle({ container: unmeasured, window: screen, rotation: 'clockwise' })).toMatchObject(
    box,
  );

  const insets = { top: 24, right: 0, bottom: 16, left: 0 };
  expect(rotatedInsets(insets, 'clockwise')).toEqual({ top: 0, right: 16, bottom: 0, left: 24 });
  expect(rotatedInsets(insets, 'counter-clockwise')).toEqual({ top: 0, right: 24, bottom: 0, left: 16 });

  const rightward = { dx: 100, dy: 0, vx: 1, vy: 0 };
  expect(rotateGestureToLayer(rightward, 'clockwise')).toMatchObject({ dy: -100, vy: -1 });
  expect(rotateGestureToLayer(rightward, 'counter-clockwise')).toMatchObject({ dy: 100, vy: 1 });
});
