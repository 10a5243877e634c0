import { createPlaybackRetry } from './createPlaybackRetry';

test('a failure hours after the last one is retried too', () => {
  jest.useFakeTimers();
  const done: string[] = [];
  const { onFailure, reset } = createPlaybackRetry({
    queueLength: () => 1,
    hasOtherOnDevice: () => false,
    retry: () => done.push('again'),
    playNextTrack: () => done.push('next'),
    giveUp: () => done.push('silence'),
    isWanted: () => true,
    areTimersStopped: () => false,
  });
  onFailure();
  reset();
  jest.advanceTimersByTime(3 * 60 * 60_000);
  onFailure();
  expect(done).toEqual(['again', 'again']);
  jest.useRealTimers();
});
