// Phones manage the focus themselves.
import type { LayoutChangeEvent } from 'react-native';

export const keepFocus = (): void => {};

/** For rows that have moved or changed their height. */
export const stayInSight = (): void => {};

export const orderRows = (_event: LayoutChangeEvent): void => {};
