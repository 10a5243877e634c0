import type { PressableProps } from 'react-native';

/** Phones announce `accessibilityState` themselves. */
export const ariaState = (_: PressableProps): PressableProps => ({});
