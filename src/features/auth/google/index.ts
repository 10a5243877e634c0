export { GoogleSignInControl } from './GoogleSignInControl';
export { toGoogleAuthUiError } from './toGoogleAuthUiError';
export { useGoogleAuthAvailability } from './useGoogleAuthAvailability';
export { useGoogleButtonPosition } from './useGoogleButtonPosition';
