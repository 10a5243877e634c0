// Phones manage the focus themselves.
import type { LayoutChangeEvent } from 'react-native';

export const keepFocus = (): void => {};

/** For rows that have moved or changed their height. */
export const keepFocusVisible = (): void => {};

export const applyReadingOrder = (_event: LayoutChangeEvent): void => {};
