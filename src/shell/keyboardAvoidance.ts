/** A container that avoids the keyboard becomes lower by the keyboard's height. */
export const androidKeyboardBehavior = 'height';

/** On Android, the window already ends at the keyboard, so the content above the container does not count. */
export const keyboardVerticalOffset = (_offset: number, fallback = 0): number => fallback;
