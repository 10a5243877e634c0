/*
 * Renders useZenPlayer with a fake audio engine that records which track each queue starts with
 * and keeps the isSkipped callback it was given. The skipped tracks are set in the real
 * preferences store, so the test covers the path from there to the engine.
 */
import type { AudioEngine, QueueOptions, ZenTrack } from '@/core/media/types';
import { openApp } from '@/testing/phone';
import { renderHook } from '@/testing/renderHook';
import { useZenPlayer } from './useZenPlayer';
import { zenPreferencesStore } from './zenPreferencesStore';

test('shuffle begins with any track that is not skipped, and follows later changes of that choice', async () => {
  const queue = [...'abcd'].map((id) => ({ id }) as ZenTrack);
  const started: (string | undefined)[] = [];
  let isSkipped: QueueOptions['isSkipped'];
  const audio: Partial<AudioEngine> = {
    getSnapshot: () => ({ status: 'idle' }) as ReturnType<AudioEngine['getSnapshot']>,
    subscribe: () => () => {},
    setShuffle() {},
    async playQueue(tracks, index = 0, options) {
      started.push(tracks[index]?.id);
      isSkipped = options?.isSkipped;
    },
  };
  openApp({ audio: audio as AudioEngine });
  await zenPreferencesStore.load();
  await zenPreferencesStore.skipTrack('a');
  await zenPreferencesStore.skipTrack('c');

  const player = await renderHook(useZenPlayer, undefined);
  const random = jest.spyOn(Math, 'random');
  // With a and c skipped, the candidates are b and d. Values below 0.5 pick the first and the
  // others the second, hence "bbdd".
  for (const value of [0, 0.49, 0.5, 0.99]) {
    random.mockReturnValue(value);
    await player.result.shuffleAll(queue);
  }
  random.mockRestore();
  expect(started.join('')).toBe('bbdd');
  // The callback reads the store whenever it is called, so restoring a takes effect without a new
  // queue.
  await zenPreferencesStore.restoreTracks(['a']);
  expect(queue.filter((track) => isSkipped?.(track)).map(({ id }) => id)).toEqual(['c']);
});
