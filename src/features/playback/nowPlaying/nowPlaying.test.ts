import {
  buildNowPlayingArtist,
  buildNowPlayingMetadata,
  readNowPlayingSleepEndsAt,
  sameNowPlayingMetadata,
  setNowPlayingSleepDeadlineReader,
} from '.';

test.each([
  ['  夜里的\u3000\n 雨声 .pdf ', '夜里的 雨声'],
  ['.pdf', '.pdf'],
  [' \u00a0 ', 'Quillspire'],
  [undefined, 'Quillspire'],
  ['a'.repeat(60), 'a'.repeat(60)],
  ['a'.repeat(61), `${'a'.repeat(59)}…`],
  [`${'a'.repeat(57)}  b c d`, `${'a'.repeat(57)} b…`],
  [`${'a'.repeat(58)}🌙🌙`, `${'a'.repeat(58)}…`],
  [`${'a'.repeat(57)}🌙🌙`, `${'a'.repeat(57)}🌙…`],
])('the title %j is shown as %j', (title, shown) => {
  expect(buildNowPlayingMetadata({ title })).toEqual({ title: shown, artist: 'Quillspire' });
});

test('the artist line shows when playback will stop', () => {
  const endsAt = new Date(2026, 0, 2, 7, 5).getTime();
  expect(buildNowPlayingArtist(endsAt, 'zh-CN')).toBe('Quillspire · 07:05 停止');
  expect(buildNowPlayingArtist(endsAt, 'no such locale')).toBe('Quillspire · 07:05 停止');
  for (const none of [null, undefined, 0, -1, Number.NaN, 1e300]) {
    expect(buildNowPlayingArtist(none)).toBe('Quillspire');
  }
});

test('a card without artwork is the same as one whose artwork is missing', () => {
  const card = buildNowPlayingMetadata({ title: 'a', artworkUri: '' });
  expect(sameNowPlayingMetadata(card, { ...card, artwork: undefined })).toBe(true);
  expect(sameNowPlayingMetadata(card, { ...card, artwork: 'https://a.example/b.png' })).toBe(false);
  expect(sameNowPlayingMetadata(card, null)).toBe(false);
  expect(sameNowPlayingMetadata(null, null)).toBe(true);
});

test.each([
  [() => 5, 5],
  [() => -5, null],
  [() => '5' as never, null],
  [
    () => {
      throw new Error();
    },
    null,
  ],
  [null, null],
])('players ignore an invalid deadline, and errors while reading it (%#)', (reader, endsAt) => {
  setNowPlayingSleepDeadlineReader(reader);
  expect(readNowPlayingSleepEndsAt()).toBe(endsAt);
  setNowPlayingSleepDeadlineReader(null);
});
