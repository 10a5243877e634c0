import { skipScalars, unicodeScalarLength } from '@/core/content/unicodeLength';
import type { ReaderRangeSelection } from '../engine/rangeSelection';
import type { SentenceRange } from './sentences';

/** As many characters as the server takes on each side, and none from another line. */
const CONTEXT_LENGTH = 48;

const lastScalars = (text: string, count: number) =>
  Array.from(text.slice(-2 * count))
    .slice(-count)
    .join('');

/** The selection of `text` between two indices of the string. Its offsets count from the text's beginning. */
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

/** The same selection in a text in which the first one begins at `offset`. */
export const rebaseReaderRangeSelection = (
  selection: ReaderRangeSelection,
  offset: number,
): ReaderRangeSelection => ({
  ...selection,
  start: selection.start + offset,
  end: selection.end + offset,
});

/** The same words in another form of their text; null where it does not have them, or has them more than once. */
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

/** The selection after one of its ends was drawn over to a character. It keeps one, and no character is cut in two. */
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
