import type { ViewProps } from 'react-native';

/**
 * For what fingers hold or drag, and no `Pressable` is: a press of its key. Phones have
 * `accessibilityActions` for it.
 */
export const pressedByKey = (_press: () => void): ViewProps => ({});
