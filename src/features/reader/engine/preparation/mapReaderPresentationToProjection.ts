import { tableProjectionText } from '@/core/content/plainTextProjection';
import { isProse, type ReaderBlock } from '../block';
import { bareTextOnServer } from '../markup/bareText';
import { readerInlineText } from '../markup/inline';
import type { ReaderProjectionBlock } from '../ownerDocument/ownerReaderResult';
import { foldHorizontalWhitespaceScalars, normalizePlainTextV1 } from '../plainText';

type Part = Pick<ReaderProjectionBlock, 'blockKind' | 'text'>;

/** The text of a block as the server's plain text has it; null for images, diagrams, dividers and empty lines. */
function wordsOf(block: ReaderBlock): Part | null {
  if (isProse(block)) {
    const text = readerInlineText(block.inline);
    return text.trim() === '' ? null : { blockKind: 'prose', text };
  }
  if (block.kind === 'code') return { blockKind: 'code', text: block.text };
  return block.kind === 'table' ? { blockKind: 'table', text: tableProjectionText(block.rows) } : null;
}

/** Parts with the same key have the same text. In prose, differences in spaces do not count. */
const keyOf = ({ blockKind, text }: Part) =>
  `${blockKind}:${blockKind === 'prose' ? normalizePlainTextV1(text) : text}`;

const isSame = (part: Part, other: Part | undefined) =>
  other !== undefined &&
  part.blockKind === other.blockKind &&
  (part.text === other.text || keyOf(part) === keyOf(other));

/** Whether both texts match character by character, so that an offset in one is valid in the other. */
const haveSameOffsets = (part: Part, { text }: Part) =>
  part.text === text || (part.blockKind === 'prose' && foldHorizontalWhitespaceScalars(part.text) === text);

/** The server's plain text may have no headings, and it has nothing that is written in angle brackets. */
const mayBeMissing = ({ block, text }: Part & { block: ReaderBlock }) =>
  block.kind === 'heading' || bareTextOnServer(text).trim() === '';

/** Returns a function that finds the next block with the same text in the projection. `from` must never decrease. */
function createPartFinder(projection: ReaderProjectionBlock[]) {
  let indexesByKey: Map<string, number[]> | undefined;
  const findAll = (from: number) => {
    const found = new Map<string, number[]>();
    // The last index comes first, so that indexes before `from` can be removed at the end of the list.
    for (let index = projection.length - 1; index >= from; index -= 1) {
      const key = keyOf(projection[index] as Part);
      const indexes = found.get(key);
      if (indexes) indexes.push(index);
      else found.set(key, [index]);
    }
    return found;
  };
  return (part: Part, from: number): number | undefined => {
    indexesByKey ??= findAll(from);
    const found = indexesByKey.get(keyOf(part)) ?? [];
    while ((found.at(-1) ?? from) < from) found.pop();
    return found.at(-1);
  };
}

export interface ReaderAlignment {
  blocks: ReaderBlock[];
  /** Whether the formatted text has all words of the server's plain text, and no others that may be missing there. */
  parity: boolean;
}

/**
 * Matches the blocks of the presentation (the formatted text) with those of the projection (the plain text that the
 * server checks excerpts against), in order. Where they differ, blocks are skipped on both sides up to the next match.
 */
export function mapReaderPresentationToProjection(
  presentation: ReaderBlock[],
  projection: ReaderProjectionBlock[],
): ReaderAlignment {
  const blocks = [...presentation];
  const parts = blocks.flatMap((block, index) => {
    const words = wordsOf(block);
    return words ? [{ ...words, block, index }] : [];
  });
  const findPart = createPartFinder(projection);
  let parity = projection.length > 0;
  let at = 0;
  let cursor = 0;

  /** Skips as few parts as possible, up to the next match or to the end. */
  const skipToNextMatch = () => {
    let [nextAt, nextCursor] = [parts.length, cursor];
    let distance = Number.POSITIVE_INFINITY;
    for (let ahead = at; ahead < parts.length && ahead - at < distance; ahead += 1) {
      const found = findPart(parts[ahead] as Part, cursor);
      if (found !== undefined && ahead - at + found - cursor < distance) {
        distance = ahead - at + found - cursor;
        [nextAt, nextCursor] = [ahead, found];
      }
    }
    if (nextCursor > cursor || !parts.slice(at, nextAt).every(mayBeMissing)) parity = false;
    [at, cursor] = [nextAt, nextCursor];
  };

  while (at < parts.length) {
    const part = parts[at];
    const counterpart = projection[cursor];
    if (!part || !counterpart || !isSame(part, counterpart)) {
      skipToNextMatch();
      continue;
    }
    if (haveSameOffsets(part, counterpart) && part.block.kind !== 'code') {
      blocks[part.index] = { ...part.block, sourceScalarStart: counterpart.start } as ReaderBlock;
    }
    at += 1;
    cursor += 1;
  }
  return { blocks, parity: parity && cursor === projection.length };
}
