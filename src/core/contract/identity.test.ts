/*
 * Checks that protected names are still found when they are disguised, and that harmless names
 * which merely resemble them pass. Nicknames and unique IDs have separate tables because they are
 * matched by different rules: a nickname is searched for terms after spaces and punctuation are
 * gone, while a unique ID also has short words that count only as a whole or before an underscore.
 */
import { containsProtectedDisplayNicknameTerm, containsProtectedUniqueIdTerm } from './identity';

// The space and the middle dot in the first name are removed as separator and punctuation. The
// full-width letters and the invisible characters in the next two depend on normalizeEntry,
// because the pattern that runs after it removes only separators, punctuation and symbols, and
// U+200B and U+FE0F are none of these. The last name passes because it holds only two of the three
// characters of the protected name.
test.each([
  ['柯 明·远', true],
  ['ＡＤＭＩＮ 小助手', true],
  ['管\u200b理\ufe0f员', true],
  ['明远的读者', false],
])('nickname %s is protected: %s', (nickname, isProtected) => {
  expect(containsProtectedDisplayNicknameTerm(nickname)).toBe(isProtected);
});

// Substrings are searched without underscores, so "my_s_t_a_f_f" becomes "mystaff" and contains
// "staff". The short words are compared with the underscores kept: "api_2026" begins with "api_"
// and is caught, but "apiary2026" is not. "happy_reader" contains "app" and still passes, which
// would fail if "app" moved to the substring list.
test.each([
  ['my_s_t_a_f_f', true],
  ['API', true],
  ['api_2026', true],
  ['apiary2026', false],
  ['happy_reader', false],
])('unique ID %s is protected: %s', (uniqueId, isProtected) => {
  expect(containsProtectedUniqueIdTerm(uniqueId)).toBe(isProtected);
});
