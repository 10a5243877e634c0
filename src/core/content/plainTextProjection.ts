import type { PlainTextProjection } from '@/core/contract/records/documents';
import { isRecord } from '@/core/isRecord';
import { skipScalars, unicodeScalarLength, utf8ByteLength } from './unicodeLength';

const BLOCK_KINDS = ['prose', 'code', 'table'] as const;

/** Tables become plain text with these separators. The cells of a table never contain them. */
export const TABLE_CELL_SEPARATOR = '\t';
export const TABLE_ROW_SEPARATOR = '\n';

export const tableProjectionText = (rows: string[][]): string =>
  rows.map((cells) => cells.join(TABLE_CELL_SEPARATOR)).join(TABLE_ROW_SEPARATOR);

const isOffset = (value: unknown, min: number, max: number): value is number =>
  Number.isInteger(value) && min <= (value as number) && (value as number) <= max;

/** Whether the blocks are in order, and each has the text, position and length that it claims. */
function areBlocksValid(blocks: unknown[], text: string, scalarLength: number): boolean {
  let offset = 0;
  let index = 0; // the same position in UTF-16 code units
  // Most texts contain no emoji. Then both positions are equal, and need not be counted.
  const hasPairs = scalarLength < text.length;
  const skip = (from: number, count: number) => (hasPairs ? skipScalars(text, from, count) : from + count);
  return blocks.every((block, position) => {
    if (!isRecord(block)) return false;
    const { start, end } = block;
    if (!isOffset(start, offset, scalarLength) || !isOffset(end, start, scalarLength)) return false;
    const from = skip(index, start - offset);
    index = skip(from, end - start);
    offset = end;
    return (
      block.blockIndex === position &&
      BLOCK_KINDS.some((kind) => kind === block.blockKind) &&
      block.text === text.slice(from, index) &&
      block.scalarLength === end - start &&
      block.utf8ByteLength === utf8ByteLength(block.text)
    );
  });
}

export function isPlainTextProjection(value: unknown): value is PlainTextProjection {
  if (!isRecord(value) || value.schemaVersion !== 'plain-text-v1') return false;
  const { text, blocks } = value;
  if (typeof text !== 'string' || text === '' || !Array.isArray(blocks) || blocks.length === 0) return false;
  const scalarLength = unicodeScalarLength(text);
  return (
    value.scalarLength === scalarLength &&
    value.utf8ByteLength === utf8ByteLength(text) &&
    areBlocksValid(blocks, text, scalarLength)
  );
}
