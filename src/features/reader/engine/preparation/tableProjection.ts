import { tableProjectionText } from '@/core/content/plainTextProjection';
import { unicodeScalarLength } from '@/core/content/unicodeLength';
import type { ReaderInlineSpan } from '../block';

/** Stands between two cells where a table is read as lines. It is as long as what stands there in the projection. */
const SHOWN_CELL_SEPARATOR = '｜';

/** A table as one text that can be selected. */
export interface ReaderTableProjection {
  inline: ReaderInlineSpan[];
  renderedText: string;
  /** The same in the text that excerpts are checked against. */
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

/** What a range of the shown text is in the projection, in characters of Unicode; null when it holds no words. */
export function readerTableBlockRange(
  { text }: ReaderTableProjection,
  start: number,
  end: number,
): { start: number; end: number } | null {
  const isInText = start >= 0 && end > start && end <= unicodeScalarLength(text);
  return isInText && [...text].slice(start, end).join('').trim() !== '' ? { start, end } : null;
}
