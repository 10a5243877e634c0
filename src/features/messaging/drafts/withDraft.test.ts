import { withDraft } from './withDraft';

test.each([
  ['no text', '', '', '新'],
  ['an unchanged earlier draft', '旧', '旧', '新'],
  ['the user’s text', '我想说', '', '我想说\n新'],
  ['the user’s text before an earlier draft', '我想说\n旧', '旧', '我想说\n新'],
  ['an earlier draft that the user has edited', '旧的，不过', '旧', '旧的，不过\n新'],
])('a new draft is added to %s', (_, written, earlier, result) => {
  expect(withDraft(written, earlier, '新')).toBe(result);
});
