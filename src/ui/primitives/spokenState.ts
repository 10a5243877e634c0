import type { PressableProps } from 'react-native';

/** Phones announce `accessibilityState` themselves. */
export const spokenState = (_: PressableProps): PressableProps => ({});
