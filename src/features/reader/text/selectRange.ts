import { skipScalars, unicodeScalarLength } from '@/core/content/unicodeLength';
import type { ReaderRangeSelection } from '../engine/rangeSelection';
import type { SentenceRange } from './sentences';

/** The number of characters that the server accepts before and after a selection. They have to be on the same line. */
const CONTEXT_LENGTH = 48;

const lastScalars = (text: string, count: number) =>
  Array.from(text.slice(-2 * count))
    .slice(-count)
    .join('');

/** The selection between two string indices of `text`. Its offsets count Unicode characters. */
export function readerRangeSelection(text: string, from: number, to: number): ReaderRangeSelection {
  const start = unicodeScalarLength(text.slice(0, from));
  const exact = text.slice(from, to);
  const prefix = lastScalars(text.slice(0, from), CONTEXT_LENGTH)
    .split(/[\r\n]/)
    .at(-1);
  const suffix = text.slice(to, skipScalars(text, to, CONTEXT_LENGTH)).split(/[\r\n]/)[0];
  return {
    exact,
    start,
    end: start + unicodeScalarLength(exact),
    ...(prefix && { prefix }),
    ...(suffix && { suffix }),
  };
}

/** The same selection in a longer text, which contains the first one at `offset`. */
export const rebaseReaderRangeSelection = (
  selection: ReaderRangeSelection,
  offset: number,
): ReaderRangeSelection => ({
  ...selection,
  start: selection.start + offset,
  end: selection.end + offset,
});

/**
 * Finds the selected words in another version of their text. Returns null when they are missing or occur more than
 * once.
 */
export function findSelection(
  { prefix = '', exact, suffix = '', blockKind }: ReaderRangeSelection,
  text: string,
): ReaderRangeSelection | null {
  const words = prefix + exact + suffix;
  const at = text.indexOf(words);
  if (blockKind || at < 0 || text.includes(words, at + 1)) return null;
  const from = at + prefix.length;
  return readerRangeSelection(text, from, from + exact.length);
}

/**
 * The selection after one of its ends was moved to a character. At least one character stays selected, and surrogate
 * pairs are not split.
 */
export function withEndMoved(
  text: string,
  { start, end }: SentenceRange,
  edge: 'start' | 'end',
  index: number,
): SentenceRange {
  const isHalf = (at: number) => /[\udc00-\udfff]/.test(text[at] ?? '');
  const from = edge === 'start' ? Math.min(index, end - 1) : start;
  const to = edge === 'end' ? Math.max(index, start) + 1 : end;
  return { start: isHalf(from) ? from - 1 : from, end: isHalf(to) ? to + 1 : to };
}
