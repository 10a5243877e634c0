import { createPersonSlot } from './personSlot';
import { runPersonSteps } from './personSteps';

const leave = (lapsed: boolean) =>
  runPersonSteps({}, ({ after }) => after?.('ann', { lapsed }), { limitMs: 100, onError() {} });

test('a value waits for one taker, for its person and for five minutes', async () => {
  const slot = createPersonSlot<string>();
  slot.park('a link that opened the app');
  await leave(true);
  expect([slot.take(), slot.peek()]).toEqual(['a link that opened the app', null]);

  slot.park('what somebody began');
  await leave(false);
  expect(slot.peek()).toBeNull();

  slot.park('forgotten');
  jest.useFakeTimers({ now: Date.now() + 301_000 });
  expect(slot.peek()).toBeNull();
  jest.useRealTimers();
});
