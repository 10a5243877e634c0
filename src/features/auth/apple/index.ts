export { AppleIdentitySettings } from './AppleIdentitySettings';
export { AppleSignInControl } from './AppleSignInControl';
export { appleOnlyJourneyMessage } from './appleOnlyJourneyMessage';
export { toAppleAuthUiError } from './toAppleAuthUiError';
