import { createAudioPlayer } from './audioPlayer';

/** The package's player on Android: two controls on the lock screen end the app, and loading costs it the sound. */
class MockPlayer {
  controls: string[] = [];
  playing = false;
  hasSound = false;
  private report = (_: object) => {};

  addListener(_: string, listener: typeof this.report) {
    this.report = listener;
  }
  setActiveForLockScreen(active: boolean, metadata?: { title: string }) {
    if (active && this.controls.length > 0) throw new Error('Session ID must be unique');
    this.controls = active && metadata ? [metadata.title] : [];
  }
  updateLockScreenMetadata({ title }: { title: string }) {
    this.controls = [title];
  }
  play() {
    this.hasSound = true;
    this.change(true);
  }
  pause() {
    this.hasSound = false;
    this.change(false);
  }
  /** Reports arrive later than what they tell. */
  change(playing: boolean, isBuffering = false) {
    this.playing = playing && !isBuffering;
    Promise.resolve().then(() => this.report({ playing, isBuffering }));
  }
  load() {
    this.hasSound = false;
    this.change(true, true);
  }
}

jest.mock('expo-audio', () => ({ createAudioPlayer: () => new MockPlayer() }));
const createPlayer = () => createAudioPlayer(500) as unknown as MockPlayer;

test('a player has one place on the lock screen, which shows each track in turn', () => {
  const player = createPlayer();
  for (const title of ['a', 'b']) {
    player.setActiveForLockScreen(true, { title });
    expect(player.controls).toEqual([title]);
  }
  player.setActiveForLockScreen(false);
  expect(player.controls).toEqual([]);
  player.setActiveForLockScreen(true, { title: 'c' });
  expect(player.controls).toEqual(['c']);
});

test.each([
  ['loads in between keeps the sound', false],
  ['is paused before it is heard that it plays stays paused', true],
])('a player that %s', async (_, isPaused) => {
  const player = createPlayer();
  player.play();
  await null;
  player.load();
  await null;
  player.change(true);
  if (isPaused) player.pause();
  await null;
  expect(player).toMatchObject({ playing: !isPaused, hasSound: !isPaused });
});
