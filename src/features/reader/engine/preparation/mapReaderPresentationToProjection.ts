import { tableProjectionText } from '@/core/content/plainTextProjection';
import { isProse, type ReaderBlock } from '../block';
import { readerInlineText } from '../markup/inline';
import type { ReaderProjectionBlock } from '../ownerDocument/ownerReaderResult';
import { foldHorizontalWhitespaceScalars, normalizePlainTextV1 } from '../plainText';

type Part = Pick<ReaderProjectionBlock, 'blockKind' | 'text'>;

/** The words of a block as the projection has them; pictures, diagrams, dividers and empty lines have none. */
function wordsOf(block: ReaderBlock): Part | null {
  if (isProse(block)) {
    const text = readerInlineText(block.inline);
    return text.trim() === '' ? null : { blockKind: 'prose', text };
  }
  if (block.kind === 'code') return { blockKind: 'code', text: block.text };
  return block.kind === 'table' ? { blockKind: 'table', text: tableProjectionText(block.rows) } : null;
}

/** Two parts with the same key say the same. Only in prose do spaces not count. */
const keyOf = ({ blockKind, text }: Part) =>
  `${blockKind}:${blockKind === 'prose' ? normalizePlainTextV1(text) : text}`;

const isSame = (part: Part, other: Part | undefined) =>
  other !== undefined &&
  part.blockKind === other.blockKind &&
  (part.text === other.text || keyOf(part) === keyOf(other));

/** Whether the two are alike character by character, so that a place in the one is a place in the other. */
const isAnchored = (part: Part, { text }: Part) =>
  part.text === text || (part.blockKind === 'prose' && foldHorizontalWhitespaceScalars(part.text) === text);

/** Tells where the projection has a part next, from a place on that never goes back. */
function createPartFinder(projection: ReaderProjectionBlock[]) {
  let places: Map<string, number[]> | undefined;
  const findAll = (from: number) => {
    const found = new Map<string, number[]>();
    // The nearest comes last, where it is taken off once it is passed.
    for (let index = projection.length - 1; index >= from; index -= 1) {
      const key = keyOf(projection[index] as Part);
      const indexes = found.get(key);
      if (indexes) indexes.push(index);
      else found.set(key, [index]);
    }
    return found;
  };
  return (part: Part, from: number): number | undefined => {
    places ??= findAll(from);
    const found = places.get(keyOf(part)) ?? [];
    while ((found.at(-1) ?? from) < from) found.pop();
    return found.at(-1);
  };
}

export interface ReaderAlignment {
  blocks: ReaderBlock[];
  matchedProjectionBlocks: number;
  /** The presentation says all that the projection says, and adds no more than headings. */
  parity: boolean;
}

/**
 * Finds the blocks of a presentation in the projection, in order. One that says something else is passed over, and so
 * is what stands there instead: it goes on where both say the same again.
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
  let matchedProjectionBlocks = 0;
  let parity = projection.length > 0;
  let at = 0;
  let cursor = 0;

  /** Goes to the nearest place where both say the same, or to the end. */
  const passOver = () => {
    let [nextAt, nextCursor] = [parts.length, cursor];
    let distance = Number.POSITIVE_INFINITY;
    for (let ahead = at; ahead < parts.length && ahead - at < distance; ahead += 1) {
      const found = findPart(parts[ahead] as Part, cursor);
      if (found !== undefined && ahead - at + found - cursor < distance) {
        distance = ahead - at + found - cursor;
        [nextAt, nextCursor] = [ahead, found];
      }
    }
    const isMoreThanHeadings = parts.slice(at, nextAt).some(({ block }) => block.kind !== 'heading');
    if (isMoreThanHeadings || nextCursor > cursor) parity = false;
    [at, cursor] = [nextAt, nextCursor];
  };

  while (at < parts.length) {
    const part = parts[at];
    const counterpart = projection[cursor];
    if (!part || !counterpart || !isSame(part, counterpart)) {
      passOver();
      continue;
    }
    if (isAnchored(part, counterpart)) {
      matchedProjectionBlocks += 1;
      if (part.block.kind !== 'code') {
        blocks[part.index] = { ...part.block, sourceScalarStart: counterpart.start } as ReaderBlock;
      }
    }
    at += 1;
    cursor += 1;
  }
  return { blocks, matchedProjectionBlocks, parity: parity && cursor === projection.length };
}
