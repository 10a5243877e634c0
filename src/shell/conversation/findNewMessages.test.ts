import { findNewMessages } from './findNewMessages';

test('a new message is announced once, when it is complete, and an older one is not', () => {
  const known = new Set<string>();
  const newTexts = (...texts: string[]) =>
    findNewMessages(
      texts.map((text) => ({ id: text.replace('…', ''), text })),
      known,
      ({ text }) => !text.endsWith('…'),
    ).map(({ text }) => text);
  expect(newTexts('早', '在')).toEqual([]);
  expect(newTexts('早', '在', '好', '那么…')).toEqual(['好']);
  expect(newTexts('昨天', '早', '在', '好', '那么…')).toEqual([]);
  expect(newTexts('昨天', '早', '在', '好', '那么', '再见')).toEqual(['那么', '再见']);
  expect(newTexts('昨天', '早', '在', '好', '那么', '再见')).toEqual([]);
  // After a long absence, the newest page contains none of the known messages.
  expect(newTexts('一年后', '又见面了')).toEqual([]);
});
