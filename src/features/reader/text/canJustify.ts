/**
 * A long word, such as a web address. It moves to the next line as a whole, and the rest of the previous line would be
 * stretched over the full width.
 */
const LONG_WORD = /[!-~]{16}/;

/** Whether a text can be justified without large gaps. */
export const canJustify = (text: string): boolean => !LONG_WORD.test(text);
