import type { TextProps } from 'react-native';

/**
 * For a text that can be selected: whoever has only a keyboard selects it whole. A phone's screen readers
 * have actions.
 */
export const selectsByKey = (_select: () => void): TextProps => ({});
