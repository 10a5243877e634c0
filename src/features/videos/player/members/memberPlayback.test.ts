import { act } from 'react-test-renderer';
import { runOverdueTimers } from '@/core/backgroundTimers';
import type { PlaybackGrant } from '@/core/contract/records/videos';
import { ApiError, serverClock } from '@/core/operations';
import { becomePerson, openApp } from '@/testing/phone';
import { renderHook } from '@/testing/renderHook';
import { useMemberPlayback } from './useMemberPlayback';

const MINUTE = 60_000;
const app = openApp();
const invoke = jest.spyOn(app, 'invoke');

/** A grant that is issued now. Its times are in minutes. */
const grantFor = (grantId: string, renewIn = 10, expiresIn = 20): PlaybackGrant => ({
  grantId,
  videoId: 'n1ghtRain-M',
  playback: { url: `https://media.quillspire.example/${grantId}` },
  captionLanguages: [],
  renewAfter: new Date(Date.now() + renewIn * MINUTE).toISOString(),
  expiresAt: new Date(Date.now() + expiresIn * MINUTE).toISOString(),
});
const answer = (data: PlaybackGrant) => ({ data, response: { status: 200 } });
const refusal = (status: number) => new ApiError({ status, code: 'NO' });

const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));

const usePage = (active: boolean, isPaused = false) => useMemberPlayback('n1ghtRain-M', active, isPaused);

async function open(active = true) {
  const view = await renderHook(usePage, active);
  await pass(1);
  return view;
}

beforeEach(async () => {
  jest.useFakeTimers();
  await becomePerson('lin');
});
afterEach(() => {
  app.queryClient.clear();
  jest.useRealTimers();
});

/** Returns when requests were sent, in seconds after the screen was opened. */
function recordAsks(respond: () => unknown) {
  const openedAt = Date.now();
  const asks: number[] = [];
  invoke.mockImplementation(async () => {
    asks.push(Math.round((Date.now() - openedAt) / 100) / 10);
    return respond() as never;
  });
  return asks;
}

test('a grant is renewed when it is due, and once more when that brought no new one', async () => {
  const grant = grantFor('a');
  const asks = recordAsks(() => answer(grant));
  const view = await open();
  await pass(19 * MINUTE);
  expect(view.result).toMatchObject({ kind: 'ready', grant: { grantId: 'a' } });
  await pass(MINUTE + 10);
  expect(asks).toEqual([0, 600, 1200]);
  expect(view.result.kind).toBe('loading');
});

test('a paused video asks for nothing, however long, and for a new grant as soon as it plays', async () => {
  const asks = recordAsks(() => answer(grantFor(`${asks.length}`)));
  const view = await renderHook(({ isPaused }: { isPaused: boolean }) => usePage(true, isPaused), {
    isPaused: false,
  });
  await pass(1);
  await view.update({ isPaused: true });
  await pass(60 * MINUTE);
  expect([asks, view.result.grant?.grantId]).toEqual([[0], '1']);
  await view.update({ isPaused: false });
  await pass(100);
  expect([asks.length, view.result.grant?.grantId]).toEqual([2, '2']);
});

test('behind a locked screen, where timers stand still, the player has its grant renewed', async () => {
  const asks = recordAsks(() => answer(grantFor(`${asks.length}`)));
  const view = await open();
  jest.setSystemTime(Date.now() + 10 * MINUTE);
  for (let reports = 0; reports < 5; reports += 1) {
    await act(async () => {
      runOverdueTimers();
      for (let steps = 0; steps < 20; steps += 1) await null;
    });
  }
  expect(view.result).toMatchObject({ kind: 'ready', grant: { grantId: '2' } });
});

test('a phone whose clock is twelve minutes fast plays, and asks no more often than others', async () => {
  const hear = (serverTime: number) =>
    serverClock.hear({ headers: new Headers({ date: new Date(serverTime).toUTCString() }) });
  const asks = recordAsks(() => {
    hear(Date.now() - 12 * MINUTE);
    return answer(grantFor(`${asks.length}`, 8 - 12, 10 - 12));
  });
  const view = await open();
  await pass(7 * MINUTE);
  expect([asks, view.result.kind]).toEqual([[0], 'ready']);
  hear(Date.now());
});

test('a renewal that fails leaves the video playing until the grant is over', async () => {
  const grant = grantFor('a');
  const asks = recordAsks(() => {
    if (asks.length > 1) throw refusal(403);
    return answer(grant);
  });
  const view = await open();
  await pass(15 * MINUTE);
  expect([asks.length, view.result.kind]).toEqual([2, 'ready']);
  await pass(5 * MINUTE + 10);
  expect([asks.length, view.result.kind]).toEqual([3, 'error']);
});

test('a grant that does not come is asked for twice more, and then given up until the viewer retries', async () => {
  const asks = recordAsks(() => new Promise(() => {}));
  const view = await open();
  await pass(47_000);
  // Each retry has a longer time limit.
  expect([asks, view.result.kind]).toEqual([[0, 8, 24], 'loading']);
  await pass(2000);
  expect(view.result.error?.message).toBe('PLAYBACK_GRANT_STALLED');
  await act(async () => void view.result.retry());
  expect([asks.length, view.result.kind]).toEqual([4, 'loading']);
});

test('a grant that is over when it arrives is not asked for without a pause', async () => {
  const asks = recordAsks(() => answer(grantFor(`${asks.length}`, -10, -5)));
  const view = await open();
  await pass(50_000);
  expect([asks, view.result.kind]).toEqual([[0, 8, 24], 'error']);
});

test.each([
  [404, [0]],
  [503, [0, 0.8]],
])('after a refusal with %i the server was asked after %j seconds', async (status, expected) => {
  const asks = recordAsks(() => {
    throw refusal(status);
  });
  const view = await open();
  await pass(2000);
  expect([asks, view.result.kind]).toEqual([expected, 'error']);
});

test('a neighbour shows the grant that is there and asks for none', async () => {
  const asks = recordAsks(() => answer(grantFor('a')));
  const view = await open(false);
  expect([asks, view.result.kind]).toEqual([[], 'idle']);
  await view.update(true);
  await pass(1);
  await view.update(false);
  expect([asks.length, view.result.kind]).toEqual([1, 'ready']);
  await act(() => becomePerson(null));
  await view.update(true);
  expect([asks.length, view.result.kind]).toEqual([1, 'login-required']);
});
