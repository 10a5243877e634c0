import { isProse, type ReaderBlock } from '../block';
import { readerInlineText } from '../markup/inline';
import type { ReadingPosition } from './readingPosition';

/** As many characters as tell one sentence from the next. */
const ENOUGH = 60;

/** What a link to some words has to name of them: how they begin. */
export const wordsToFind = (excerpt: string): string =>
  [...(excerpt.trim().split('\n')[0] ?? '')].slice(0, ENOUGH).join('');

const shownTextOf = (block: ReaderBlock): string => {
  if (isProse(block)) return readerInlineText(block.inline);
  return block.kind === 'table' ? block.rows.map((row) => row.join('\t')).join('\n') : '';
};

/**
 * Where a text has to open for these words to be in view; null when it does not have them. Where it has them more than
 * once, those count that are next to where they were.
 */
export function positionOfWords(
  blocks: readonly ReaderBlock[],
  words: string,
  formerPlace = 0,
): ReadingPosition | null {
  if (!words) return null;
  let nearest: number | null = null;
  let start = 0;
  for (const block of blocks) {
    const text = shownTextOf(block);
    for (let index = text.indexOf(words); index >= 0; index = text.indexOf(words, index + 1)) {
      // What is no prose is one place, however much it holds.
      const place = start + (isProse(block) ? index : 0);
      if (nearest !== null && Math.abs(place - formerPlace) >= Math.abs(nearest - formerPlace)) break;
      nearest = place;
    }
    start += isProse(block) ? text.length + 1 : 1;
  }
  return nearest === null ? null : { ratio: 0, place: nearest };
}
