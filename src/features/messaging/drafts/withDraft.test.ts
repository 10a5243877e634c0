import { withDraft } from './withDraft';

test.each([
  ['nothing', '', '', '新'],
  ['a draft that nobody has touched', '旧', '旧', '新'],
  ['own words', '我想说', '', '我想说\n新'],
  ['own words before an earlier draft', '我想说\n旧', '旧', '我想说\n新'],
  ['an earlier draft that was gone over', '旧的，不过', '旧', '旧的，不过\n新'],
])('a draft finds %s in the composer', (_, written, earlier, result) => {
  expect(withDraft(written, earlier, '新')).toBe(result);
});
