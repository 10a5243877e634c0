/** A container that avoids the keyboard gives up the keyboard's height. */
export const androidKeyboardBehavior = 'height';
