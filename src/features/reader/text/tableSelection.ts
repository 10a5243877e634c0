import { skipScalars } from '@/core/content/unicodeLength';
import { type ReaderTableProjection, readerTableBlockRange } from '../engine/preparation/tableProjection';
import type { ReaderRangeSelection } from '../engine/rangeSelection';
import { readerRangeSelection, rebaseReaderRangeSelection } from './selectRange';

/**
 * Converts a selection in the displayed table to the text that the server knows. Returns null when only separators are
 * selected.
 */
export function readerTableRangeSelection(
  projection: ReaderTableProjection,
  { start, end }: ReaderRangeSelection,
  sourceScalarStart = 0,
): ReaderRangeSelection | null {
  const range = readerTableBlockRange(projection, start, end);
  if (!range) return null;
  const { text } = projection;
  const from = skipScalars(text, 0, range.start);
  const to = skipScalars(text, from, range.end - range.start);
  const selection = rebaseReaderRangeSelection(readerRangeSelection(text, from, to), sourceScalarStart);
  return { ...selection, blockKind: 'table' };
}
