/** A container that avoids the keyboard gives up the keyboard's height. */
export const androidKeyboardBehavior = 'height';

/** Android's window already ends where the keyboard begins: what stands above a container does not count. */
export const keyboardVerticalOffset = (_offset: number, fallback = 0): number => fallback;
