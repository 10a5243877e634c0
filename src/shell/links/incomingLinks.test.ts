import { APP_WEB_ORIGIN, ROOT_WEB_ORIGIN } from '@/core/contract/origins';
import { peekPendingLink } from '@/core/navigation/pendingLink';
import { redirectProfileSystemPath } from './redirectProfileSystemPath';
import {
  clearPendingVerifyEmailToken,
  parseVerifyEmailUrl,
  peekPendingVerifyEmailToken,
} from './verifyEmailLink';

const LOGIN = `${APP_WEB_ORIGIN}/auth/qr/${'Ab_-'.repeat(11)}`;
const UNCHANGED = 'unchanged';

test.each([
  [`${ROOT_WEB_ORIGIN}/u/abc_123/`, '/profile/abc_123', null],
  [`${ROOT_WEB_ORIGIN}/u/abc_123`, '/profile/_invalid', null],
  [LOGIN, '/auth/qr', null],
  [`${LOGIN}/`, UNCHANGED, `${LOGIN}/`],
  ['quillspire://auth/qr/short', UNCHANGED, null],
  ['quillspire://verify-email?token=abcd1234', '/(auth)/verify', null],
  ['quillspire://link/content-wiki/breath', '/link/content-wiki', null],
  [`${APP_WEB_ORIGIN}/reset-password?token=x`, UNCHANGED, `${APP_WEB_ORIGIN}/reset-password?token=x`],
  [`${ROOT_WEB_ORIGIN}/archive/aB3_-678901/`, UNCHANGED, `${ROOT_WEB_ORIGIN}/archive/aB3_-678901/`],
  ['https://evil.example/', UNCHANGED, null],
  ['quillspire:///', UNCHANGED, null],
])('%s opens %s, and %s is stored as the pending link', (url, route, unclaimed) => {
  redirectProfileSystemPath({ path: `${APP_WEB_ORIGIN}/an-earlier-link` });
  expect(redirectProfileSystemPath({ path: url })).toBe(route === UNCHANGED ? url : route);
  expect(peekPendingLink()).toBe(unclaimed);
});

test.each([
  ['?token=abcd.~%2D', 'abcd.~%2D'],
  ['/?email=a%40b&flag&token=abcd1234&token=x', 'abcd1234'],
  [`?token=${'a'.repeat(512)}`, 'a'.repeat(512)],
  [`?token=${'a'.repeat(513)}`, null],
  ['?token=abcd123', null],
  ['?token=abcd+1234&token=abcd1234', null],
  ['?Token=abcd1234', null],
  ['?token=abcd1234#top', null],
  ['/x?token=abcd1234', null],
  ['x?token=abcd1234', null],
  ['', null],
  [`?token=abcd1234&${'a'.repeat(1024)}`, null],
])('the link /verify-email%s contains the token %s', (rest, token) => {
  expect(parseVerifyEmailUrl(`${APP_WEB_ORIGIN}/verify-email${rest}`)).toBe(token);
});

test('the latest token is stored until the screen clears it', () => {
  redirectProfileSystemPath({ path: `${APP_WEB_ORIGIN}/verify-email?token=first-token` });
  redirectProfileSystemPath({ path: 'quillspire://verify-email/?token=second-token' });
  expect(peekPendingVerifyEmailToken()).toBe('second-token');
  clearPendingVerifyEmailToken();
  expect(peekPendingVerifyEmailToken()).toBeNull();
});
