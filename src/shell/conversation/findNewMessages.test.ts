import { findNewMessages } from './findNewMessages';

test('what arrives is said once, when it is whole, and older messages are not', () => {
  const known = new Set<string>();
  const hear = (...texts: string[]) =>
    findNewMessages(
      texts.map((text) => ({ id: text.replace('…', ''), text })),
      known,
      ({ text }) => !text.endsWith('…'),
    ).map(({ text }) => text);
  expect(hear('早', '在')).toEqual([]);
  expect(hear('早', '在', '好', '那么…')).toEqual(['好']);
  expect(hear('昨天', '早', '在', '好', '那么…')).toEqual([]);
  expect(hear('昨天', '早', '在', '好', '那么', '再见')).toEqual(['那么', '再见']);
  expect(hear('昨天', '早', '在', '好', '那么', '再见')).toEqual([]);
  // After a long absence, the newest page contains none of the known messages.
  expect(hear('一年后', '又见面了')).toEqual([]);
});
