import { createVideoEngine, type PlatformPlayer } from './videoEngine';

test('a film that is passed by before it has loaded lets the screen go dark', () => {
  const player = { playing: false, play() {}, pause() {}, addListener() {}, keepScreenOnWhilePlaying: true };
  const engine = createVideoEngine(player as unknown as PlatformPlayer, { title: '', artist: '' });
  engine.play();
  expect(player.keepScreenOnWhilePlaying).toBe(true);
  engine.pause();
  expect(player.keepScreenOnWhilePlaying).toBe(false);
});
