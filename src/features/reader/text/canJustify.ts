/**
 * A word that hardly fits on a line, such as an address. What is left before it would be pulled over the
 * whole width.
 */
const LONG_WORD = /[!-~]{16}/;

/** Whether lines of a text can be made equally long without holes in them. */
export const canJustify = (text: string): boolean => !LONG_WORD.test(text);
