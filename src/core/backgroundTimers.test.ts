import { backgroundTimers, runOverdueTimers } from './backgroundTimers';

test.each([
  ['too early', { uptimeMs: 900, clockMs: 900 }, 0],
  ['in time', { uptimeMs: 1000, clockMs: 1000 }, 1],
  ['after the phone has slept', { uptimeMs: 100, clockMs: 3_600_000 }, 1],
  ['after the clock was set back', { uptimeMs: 1000, clockMs: -60_000 }, 1],
])('while timers are suspended, an event of the player %s', (_name, { uptimeMs, clockMs }, calls) => {
  jest.useFakeTimers();
  const action = jest.fn();
  const timer = backgroundTimers.setTimeout(action, 1000);
  const uptime = performance.now();
  jest.spyOn(performance, 'now').mockReturnValue(uptime + uptimeMs);
  jest.setSystemTime(Date.now() + clockMs);
  runOverdueTimers();
  expect(action).toHaveBeenCalledTimes(calls);
  backgroundTimers.clearTimeout(timer);
  jest.useRealTimers();
});
