import { type MediaFocusEvent, mediaFocus } from './mediaFocus';
import { acquireMessageAudioFocus, videoEnginePort } from './mediaLeases';

beforeEach(() => {
  const owner = mediaFocus.owner();
  if (owner) mediaFocus.release(owner);
  mediaFocus.consumeAudioInterrupted();
});

test('the newest owner gets the focus, even if the previous one releases it at that moment', () => {
  const events: MediaFocusEvent[] = [];
  const unsubscribe = mediaFocus.subscribe('audio', (event) => {
    events.push(event);
    if (event === 'lost') mediaFocus.release('audio');
  });
  mediaFocus.request('audio');
  const video = videoEnginePort.acquireFocus(() => {});
  expect(mediaFocus.owner()).toBe('video');

  video.suspendForSystem();
  video.suspendForSystem();
  video.resumeFromSystem();
  video.release();
  expect(events).toEqual(['lost', 'suspended', 'resumed', 'released']);

  // After two videos, the app can still offer to continue the music, but only once.
  videoEnginePort.acquireFocus(() => {}).release();
  expect([mediaFocus.consumeAudioInterrupted(), mediaFocus.consumeAudioInterrupted()]).toEqual([true, false]);
  unsubscribe();
});

test('a lease pauses the previous one, of the same kind and of other kinds', () => {
  const paused: string[] = [];
  const first = videoEnginePort.acquireFocus(() => paused.push('first video'));
  const second = videoEnginePort.acquireFocus(() => paused.push('second video'));
  expect([first.isCurrent(), second.isCurrent()]).toEqual([false, true]);
  first.release();
  expect(mediaFocus.owner()).toBe('video');

  const message = acquireMessageAudioFocus(() => paused.push('message'));
  expect(second.isCurrent()).toBe(false);
  second.release();
  expect(mediaFocus.owner()).toBe('message-audio');

  message.release();
  message.release();
  expect(mediaFocus.owner()).toBeNull();
  expect(paused).toEqual(['first video', 'second video']);
});
