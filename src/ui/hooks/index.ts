export { useFontScale } from './useFontScale';
export { CoveredBelow, useInsetBelow } from './useInsetBelow';
export { useIsForeground } from './useIsForeground';
export { useIsHere } from './useIsHere';
export { useIsOnline } from './useIsOnline';
export { keyboardOverlap, useKeyboardOverlap } from './useKeyboardOverlap';
export { usePictureRetry } from './usePictureRetry';
export { useReduceMotion } from './useReduceMotion';
export { useScreenReaderEnabled } from './useScreenReaderEnabled';
