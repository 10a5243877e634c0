import type { ReaderInlineSpan } from '../engine/block';
import { readerInlineText } from '../engine/markup/inline';

/**
 * A long word, such as a web address. It moves to the next line as a whole, and the rest of the previous line would be
 * stretched over the full width.
 */
const LONG_WORD = /[!-~]{16}/;

/** Whether a text can be justified without large gaps. */
export const canJustify = (inline: readonly ReaderInlineSpan[]): boolean =>
  !LONG_WORD.test(readerInlineText(inline));
