/**
 * In a browser, "on-drag" takes the focus from the field at every scroll. But a browser also scrolls by itself: to the
 * line that is being typed, or when a list becomes shorter.
 */
export const keyboardDismissMode = 'none';
