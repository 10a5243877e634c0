import { seekKeys } from './seekKeys';

test.each([
  ['in the middle', { positionSec: 300, durationSec: 600 }, [0, 595, 360, 240]],
  ['near the start of a short track', { positionSec: 4, durationSec: 60 }, [0, 55, 34, 0]],
  ['in the last seconds', { positionSec: 598, durationSec: 600 }, [0, 598, 598, 538]],
])('Home, End and the page keys %s', (_name, bar, positions) => {
  const seek = jest.fn();
  const { Home, End, PageUp, PageDown } = seekKeys({ ...bar, stepSec: 15 }, seek);
  for (const press of [Home, End, PageUp, PageDown]) press();
  expect(seek.mock.calls.flat()).toEqual(positions);
});
