import { createTapGesture } from './tapGesture';

beforeEach(() => jest.useFakeTimers({ now: 0 }));
afterEach(() => jest.useRealTimers());

test.each([
  ['a single tap takes effect when the time for a second one has passed', [0], null, ['single at 280']],
  ['two quick taps are a double tap', [0, 100], null, ['double at 100']],
  ['two slow taps are two taps', [0, 300], null, ['single at 280', 'single at 580']],
  ['a third quick tap waits for another one', [0, 100, 200], null, ['double at 100', 'single at 480']],
  ['a cancelled tap has no effect', [0], 100, []],
])('%s', (_, taps, disposeAt, expected) => {
  const gesture = createTapGesture(280);
  const seen: string[] = [];
  const note = (kind: string) => () => seen.push(`${kind} at ${Date.now()}`);
  for (const at of taps) setTimeout(() => gesture.press(note('single'), note('double')), at);
  if (disposeAt !== null) setTimeout(gesture.dispose, disposeAt);
  jest.advanceTimersByTime(1000);
  expect(seen).toEqual(expected);
});
