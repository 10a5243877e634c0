import { withoutReferences } from './characterReferences';

// Decides which "*" and "_" in a text are markup, and which are plain characters.

const BLANK = /^\s?$/;
const ESCAPE = /\\([!-/:-@[\]^_`{-~])/g;

/** Turns "\*" into "*". */
export const unescaped = (text: string): string => (text.includes('\\') ? text.replace(ESCAPE, '$1') : text);

const ESCAPE_OR_REFERENCE = new RegExp(`${ESCAPE.source}|&#?\\w+;`, 'g');

/** Turns "\*" into "*", and "&lt;" into "<". Each character is read only once, so that "\&lt;" becomes "&lt;". */
export const literalText = (markup: string): string =>
  /[\\&]/.test(markup)
    ? markup.replace(ESCAPE_OR_REFERENCE, (found, escaped?: string) => escaped ?? withoutReferences(found))
    : markup;

export const isEscaped = (text: string, at: number): boolean =>
  text[at - 1] === '\\' && text[at - 2] !== '\\';

const WORD = /[\p{L}\p{N}]/u;

/**
 * The marks in "snake_case", "2*3" and "2**8" are plain characters, but "**" between letters is markup. A single "*" is
 * a multiplication when `factor` matches the characters on both sides.
 */
export function createEmphasisRule(factor: RegExp) {
  function isLetter(mark: string, text: string, at: number): boolean {
    const neighbour = mark.startsWith('_') ? WORD : mark === '*' ? factor : /\d/;
    // When the mark is one half of a doubled mark, skip the other half.
    const before = text[at - 1] === mark ? at - 2 : at - 1;
    const after = text[at + mark.length] === mark ? at + 2 : at + mark.length;
    return neighbour.test(text[before] ?? '') && neighbour.test(text[after] ?? '');
  }
  return {
    opens: (mark: string, text: string, at: number): boolean =>
      !(BLANK.test(text[at + mark.length] ?? '') || isLetter(mark, text, at)),
    closes: (mark: string, text: string, at: number): boolean =>
      !(
        BLANK.test(text[at - 1] ?? '') ||
        isEscaped(text, at) ||
        isLetter(mark, text, at) ||
        (mark === '*' && (text[at - 1] === mark || text[at + 1] === mark))
      ),
  };
}
