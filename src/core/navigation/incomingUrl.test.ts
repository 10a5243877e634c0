import { APP_WEB_ORIGIN, ROOT_WEB_ORIGIN } from '@/core/contract/origins';
import { resolveAndroidIncomingUrl } from './incomingUrl';
import { claimNativeLinkUrl, nativeLinkFallbackUrl, peekPendingNativeLink } from './nativeLink';
import { classifyQuillspireQr } from './qrCode';
import {
  claimWebQrLoginUrl,
  clearPendingWebQrLogin,
  peekPendingWebQrLogin,
  subscribePendingWebQrLogin,
} from './webQrLogin';

const ID = 'Ab_-'.repeat(32);

test.each([
  [`${ROOT_WEB_ORIGIN}/u/abc_123/`, '/profile/abc_123'],
  [`${ROOT_WEB_ORIGIN}/u/${'a'.repeat(30)}/`, `/profile/${'a'.repeat(30)}`],
  [`${ROOT_WEB_ORIGIN}/u/${'a'.repeat(31)}/`, null],
  [`${ROOT_WEB_ORIGIN}/u/abc_12/`, null],
  [`${ROOT_WEB_ORIGIN}/u/Abc_123/`, null],
  [`${ROOT_WEB_ORIGIN}/u/abc_123_/`, null],
  [`${ROOT_WEB_ORIGIN}/u/abc_123`, null],
  [`${ROOT_WEB_ORIGIN}/u/abc_123/?x=/`, null],
  [`${APP_WEB_ORIGIN}/u/abc_123/`, null],
  [`${APP_WEB_ORIGIN}/auth/qr/${ID}`, '/auth/qr'],
  [`quillspire://auth/qr/${ID.slice(0, 43)}`, '/auth/qr'],
  [`${APP_WEB_ORIGIN}/auth/qr/${ID.slice(0, 42)}`, null],
  [`${APP_WEB_ORIGIN}/auth/qr/${ID}a`, null],
  [`${APP_WEB_ORIGIN}/auth/qr/${ID.slice(0, 43)}/`, null],
  [`${ROOT_WEB_ORIGIN}/auth/qr/${ID}`, null],
  ['quillspire://link/home', '/link/home'],
  [`${APP_WEB_ORIGIN}/link/${'a'.repeat(40)}/x`, `/link/${'a'.repeat(40)}`],
  [`${APP_WEB_ORIGIN}/link/${'a'.repeat(41)}`, null],
  ['quillspire://link/Home', null],
  ['quillspire://link/', null],
  ['quillspire://link/home?x', null],
  [`quillspire://link/home/${'a'.repeat(490)}`, null],
  [`${APP_WEB_ORIGIN}.evil.example/link/home`, null],
  ['', null],
])('%s opens %s', (url, route) => {
  expect(resolveAndroidIncomingUrl(url)).toBe(route);
});

test('a scanned QR code is accepted only in its web form', () => {
  expect(classifyQuillspireQr(`${APP_WEB_ORIGIN}/auth/qr/${ID}`)?.kind).toBe('web-login');
  expect(classifyQuillspireQr(`${ROOT_WEB_ORIGIN}/u/abc_123/`)?.kind).toBe('profile');
  expect(classifyQuillspireQr(`quillspire://auth/qr/${ID}`)).toBeNull();
  expect(classifyQuillspireQr(`${APP_WEB_ORIGIN}/auth/qr/${ID} `)).toBeNull();
});

describe('the stored details of a link', () => {
  beforeEach(() => jest.useFakeTimers());
  afterEach(() => jest.useRealTimers());

  test('are kept for five minutes', () => {
    claimNativeLinkUrl('quillspire://link/content-wiki/breath');
    jest.setSystemTime(Date.now() + 300_000);
    expect(nativeLinkFallbackUrl('content-wiki')).toBe(`${APP_WEB_ORIGIN}/link/content-wiki/breath`);
    jest.setSystemTime(Date.now() + 1);
    expect(nativeLinkFallbackUrl('content-wiki')).toBe(`${APP_WEB_ORIGIN}/link/content-wiki`);
    expect(nativeLinkFallbackUrl('Content')).toBeNull();
    expect(peekPendingNativeLink()).toBeNull();
  });

  test('notify an open screen of every change, and only then', () => {
    clearPendingWebQrLogin();
    const seen: (string | null)[] = [];
    const unsubscribe = subscribePendingWebQrLogin(() => seen.push(peekPendingWebQrLogin()));
    const [first, second] = [ID.slice(0, 50), ID.slice(0, 60)];
    claimWebQrLoginUrl(`quillspire://auth/qr/${first}`);
    claimWebQrLoginUrl(`quillspire://auth/qr/${second}`);
    claimWebQrLoginUrl('quillspire://auth/qr/short');
    clearPendingWebQrLogin();
    clearPendingWebQrLogin();
    unsubscribe();
    claimWebQrLoginUrl(`quillspire://auth/qr/${first}`);
    expect(seen).toEqual([first, second, null]);
  });
});
