import { ApiError, TransportError } from '@/core/operations';
import { AppleAuthenticationFailure, GoogleAuthenticationFailure } from '@/core/platform/signInPorts';
import { toAppleAuthUiError } from '../apple/toAppleAuthUiError';
import { toGoogleAuthUiError } from '../google/toGoogleAuthUiError';

const refusal = (status: number, code = 'SOMETHING') =>
  new ApiError({ status, code, requestId: 'req_1', retryAfterMs: 7000 });

test.each([
  [new AppleAuthenticationFailure('cancelled'), 'cancelled', null],
  [new AppleAuthenticationFailure('unavailable'), 'temporarily-unavailable', null],
  [new AppleAuthenticationFailure('failed'), 'temporarily-unavailable', null],
  [refusal(429, 'APPLE_ACCOUNT_LINK_REQUIRED'), 'link-required', 'req_1'],
  [refusal(409), 'conflict', 'req_1'],
  [refusal(504), 'unknown', 'req_1'],
  [new TransportError('network'), 'unknown', null],
])('Apple: %s', (error, kind, requestId) => {
  expect(toAppleAuthUiError(error)).toMatchObject({ kind, requestId });
});

test.each([
  [new GoogleAuthenticationFailure('cancelled'), 'cancelled', null],
  [new GoogleAuthenticationFailure('no-credential'), 'unavailable', null],
  [refusal(500, 'GOOGLE_AUTH_UNAVAILABLE'), 'unavailable', 'req_1'],
  [refusal(429, 'GOOGLE_AUTH_UNAVAILABLE'), 'rate-limited', 'req_1'],
  [refusal(401, 'GOOGLE_ACCOUNT_LINK_REQUIRED'), 'link-required', 'req_1'],
  [refusal(403), 'unknown', null],
  [refusal(504), 'unknown', null],
  [new TransportError('network'), 'unknown', null],
])('Google: %s', (error, kind, requestId) => {
  expect(toGoogleAuthUiError(error)).toMatchObject({ kind, requestId });
});
