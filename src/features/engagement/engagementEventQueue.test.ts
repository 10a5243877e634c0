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

test('a full batch goes by itself, and what comes during the request goes with the next one', async () => {
  const { state, queue } = setUp();
  for (const event of views(MAX_EVENT_BATCH + 1)) queue.push(event);
  expect(state.sent).toEqual([views(MAX_EVENT_BATCH)]);
  expect(await queue.flush()).toBe(1);
  expect(state.sent[1]).toEqual([view(MAX_EVENT_BATCH)]);
  expect(await queue.flush()).toBe(0);
  expect(state.sent).toHaveLength(2);
});

test('a batch that fails is not sent again, and says so to whoever reports something at once', async () => {
  const { state, queue } = setUp();
  state.fails = true;
  queue.push(view(1));
  expect(await queue.flush()).toBe(0);
  await expect(queue.report(view(2))).rejects.toThrow('no network');
  expect(queue.size()).toBe(0);
});

test('without permission nothing is kept, not even what waited before', async () => {
  const { state, queue } = setUp();
  queue.push(view(1));
  state.enabled = false;
  queue.push(view(2));
  expect(queue.size()).toBe(1);
  await queue.flush();
  state.enabled = true;
  await queue.flush();
  expect(state.sent).toEqual([]);
});
