export { AppleIdentitySettings } from './AppleIdentitySettings';
export { AppleSignInControl } from './AppleSignInControl';
export { appleOnlyJourneyMessage } from './appleOnlyJourneyMessage';
export {
  type AppleIdentityBackend,
  type AppleIdentityState,
  REVIEWED_APPLE_AUTH_OPERATION_IDS,
  REVIEWED_APPLE_AUTH_STATUSES,
  ReviewedAppleAuthContractError,
} from './contract';
export {
  createPublishedAppleAuthTransport,
  createPublishedAppleIdentityBackend,
  createReviewedAppleAuthRetryTransport,
  createReviewedSourceAppleIdentityBackend,
} from './identityBackend';
export {
  createNativeAppleAuthenticationButton,
  NativeAppleAuthenticationButton,
} from './NativeAppleAuthenticationButton';
export { appleAuthRuntime, useAppleAuthAvailability, useAppleIdentityReadable } from './runtime';
export { toAppleAuthUiError } from './toAppleAuthUiError';
