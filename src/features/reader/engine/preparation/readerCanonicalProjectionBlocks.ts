import { TABLE_CELL_SEPARATOR, TABLE_ROW_SEPARATOR } from '@/core/content/plainTextProjection';
import { skipScalars } from '@/core/content/unicodeLength';
import type { ReaderBlock } from '../block';
import type { ReaderProjectionBlock } from '../ownerDocument/ownerReaderResult';

const isLineBreak = (character: string | undefined) =>
  character === undefined || character === '\n' || character === '\r';

/**
 * The tables of the projection whose text is in `source` at the offset that the server has given, on lines of its own.
 * If tables overlap, only the first is returned.
 */
function findTables(source: string, projection: ReaderProjectionBlock[]): ReaderProjectionBlock[] {
  const tables = projection.filter(({ blockKind, text }) => blockKind === 'table' && text !== '');
  tables.sort((a, b) => a.start - b.start);
  let offset = 0;
  let index = 0;
  let lastEnd = 0;
  return tables.filter(({ text, start, end }) => {
    index = skipScalars(source, index, start - offset);
    offset = start;
    const isFound =
      start >= lastEnd &&
      source.startsWith(text, index) &&
      isLineBreak(source[index - 1]) &&
      isLineBreak(source[index + text.length]);
    if (isFound) lastEnd = end;
    return isFound;
  });
}

/**
 * Replaces the lines of a plain text that belong to a table with a table block. `projection` has the blocks that the
 * server has found in this text.
 */
export function readerCanonicalProjectionBlocks(
  blocks: ReaderBlock[],
  source: string,
  projection: ReaderProjectionBlock[],
): ReaderBlock[] {
  const tables = findTables(source, projection);
  if (tables.length === 0) return blocks;
  const result: ReaderBlock[] = [];
  let taken = 0;
  const takeTablesBefore = (limit: number) => {
    for (let table = tables[taken]; table && table.start <= limit; table = tables[taken]) {
      const rows = table.text.split(TABLE_ROW_SEPARATOR).map((row) => row.split(TABLE_CELL_SEPARATOR));
      result.push({ kind: 'table', rows, sourceScalarStart: table.start });
      taken += 1;
    }
  };
  for (const block of blocks) {
    const start = 'sourceScalarStart' in block ? block.sourceScalarStart : undefined;
    if (start !== undefined) takeTablesBefore(start);
    if (start === undefined || start >= (tables[taken - 1]?.end ?? 0)) result.push(block);
  }
  takeTablesBefore(Number.POSITIVE_INFINITY);
  return result;
}
