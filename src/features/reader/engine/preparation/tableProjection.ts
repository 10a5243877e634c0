import { tableProjectionText } from '@/core/content/plainTextProjection';
import { unicodeScalarLength } from '@/core/content/unicodeLength';
import type { ReaderInlineSpan } from '../block';

/**
 * Separates the cells of a table that is shown as lines of text. It is as long as the separator in the text that
 * excerpts are checked against, so that offsets match.
 */
const SHOWN_CELL_SEPARATOR = '｜';

/** A table as one text that can be selected. */
export interface ReaderTableProjection {
  inline: ReaderInlineSpan[];
  renderedText: string;
  /** The same table as the server writes it in its plain text, against which it checks excerpts. */
  text: string;
}

export function readerTableProjection(rows: string[][]): ReaderTableProjection {
  const [header = '', ...lines] = rows.map((cells) => cells.join(SHOWN_CELL_SEPARATOR));
  const inline: ReaderInlineSpan[] = [{ text: header, style: 'strong' }];
  if (lines.length > 0) inline.push({ text: `\n${lines.join('\n')}`, style: 'plain' });
  return {
    inline,
    renderedText: inline.map(({ text }) => text).join(''),
    text: tableProjectionText(rows),
  };
}

/** Checks a range of the table's text, counted in Unicode characters. Returns null when it contains no words. */
export function readerTableBlockRange(
  { text }: ReaderTableProjection,
  start: number,
  end: number,
): { start: number; end: number } | null {
  const isInText = start >= 0 && end > start && end <= unicodeScalarLength(text);
  return isInText && [...text].slice(start, end).join('').trim() !== '' ? { start, end } : null;
}
