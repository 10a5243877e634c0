// A phone looks after the focus by itself.
import type { LayoutChangeEvent } from 'react-native';

export const keepFocus = (): void => {};

/** For a list in which rows change their place or their size. */
export const stayInSight = (): void => {};

export const orderRows = (_event: LayoutChangeEvent): void => {};
