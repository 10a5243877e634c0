import type { TextProps } from 'react-native';

/** Lets keyboard users select the whole text. On phones, screen readers have actions for that. */
export const keyboardSelectionProps = (_select: () => void): TextProps => ({});
