// Phones manage the focus themselves.
import type { LayoutChangeEvent } from 'react-native';

export const keepFocus = (): void => {};

/** Call it when a row has moved or changed its height. Only browsers then have to scroll to the focused control. */
export const keepFocusVisible = (): void => {};

export const applyReadingOrder = (_event: LayoutChangeEvent): void => {};
