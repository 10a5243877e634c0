/** For lists with fields in them, and for lists that are filtered while the user types. */
export const keyboardDismissMode = 'on-drag';
