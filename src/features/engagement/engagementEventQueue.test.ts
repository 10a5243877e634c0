import type { EngagementEvent } from '@/core/contract/records/engagement';
import { createEngagementEventQueue, MAX_EVENT_BATCH } from './engagementEventQueue';

const view = (n: number): EngagementEvent => ({
  pageRef: { surface: 'archive', pageId: `video-${n}` },
  kind: 'view',
});
const views = (count: number) => Array.from({ length: count }, (_, n) => view(n));

function setUp() {
  const state = { enabled: true, fails: false, sent: [] as EngagementEvent[][] };
  const queue = createEngagementEventQueue({
    enabled: () => state.enabled,
    async send(events) {
      state.sent.push([...events]);
      if (state.fails) throw new Error('no network');
    },
  });
  return { state, queue };
}

test('a full batch is sent automatically, and events during the request go into the next one', async () => {
  const { state, queue } = setUp();
  for (const event of views(MAX_EVENT_BATCH + 1)) queue.push(event);
  expect(state.sent).toEqual([views(MAX_EVENT_BATCH)]);
  expect(await queue.flush()).toBe(1);
  expect(state.sent[1]).toEqual([view(MAX_EVENT_BATCH)]);
  expect(await queue.flush()).toBe(0);
  expect(state.sent).toHaveLength(2);
});

test('a failed batch is not retried, and `report` rejects', async () => {
  const { state, queue } = setUp();
  state.fails = true;
  queue.push(view(1));
  expect(await queue.flush()).toBe(0);
  await expect(queue.report(view(2))).rejects.toThrow('no network');
  expect(queue.size()).toBe(0);
});

test('without permission, all events are dropped, even queued ones', async () => {
  const { state, queue } = setUp();
  queue.push(view(1));
  state.enabled = false;
  queue.push(view(2));
  expect(queue.size()).toBe(1);
  await queue.flush();
  await expect(queue.report(view(3))).rejects.toThrow('disabled');
  state.enabled = true;
  await queue.flush();
  expect(state.sent).toEqual([]);
});
