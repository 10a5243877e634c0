import type { ViewProps } from 'react-native';

/**
 * For a view that reacts to gestures and is no `Pressable`: Enter and Space press it. On phones, use
 * `accessibilityActions`.
 */
export const keyPressProps = (_press: () => void): ViewProps => ({});
