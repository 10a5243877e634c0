export { AppleButton } from './AppleButton';
export { AppleSignInControl } from './AppleSignInControl';
export { toAppleAuthUiError } from './toAppleAuthUiError';
