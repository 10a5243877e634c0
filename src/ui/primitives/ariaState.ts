import type { PressableProps } from 'react-native';

/** Phones read `accessibilityState`. Browsers need `aria-*` attributes in its place. */
export const ariaState = (_: PressableProps): PressableProps => ({});
