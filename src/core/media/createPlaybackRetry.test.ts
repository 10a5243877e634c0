import { createPlaybackRetry } from './createPlaybackRetry';

test('a hiccup hours after the last one is overcome too', () => {
  jest.useFakeTimers();
  const done: string[] = [];
  const { onFailure, settle } = createPlaybackRetry({
    queueLength: () => 1,
    hasOtherOnDevice: () => false,
    tryAgain: () => done.push('again'),
    playNextTrack: () => done.push('next'),
    giveUp: () => done.push('silence'),
    isWanted: () => true,
    isResting: () => false,
  });
  onFailure();
  settle();
  jest.advanceTimersByTime(3 * 60 * 60_000);
  onFailure();
  expect(done).toEqual(['again', 'again']);
  jest.useRealTimers();
});
