import { sentenceAt, sentenceRanges } from '../../text/sentences';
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

/** With no more before them, words are in view in the largest letters too. */
const LONGEST_LEAD = 20;

/** Words are read with the beginning of their sentence. */
function withItsBeginning(text: string, index: number): number {
  const start = sentenceAt(sentenceRanges(text), index)?.start ?? index;
  return index - start <= LONGEST_LEAD ? start : index;
}

/**
 * Where a text has to open for these words to be in view; null when it does not have them. Where it has them more than
 * once, those count that are next to where they were. Without a former place, somebody looks them up.
 */
export function positionOfWords(
  blocks: readonly ReaderBlock[],
  words: string,
  formerPlace?: number,
): ReadingPosition | null {
  if (!words) return null;
  const distance = (place: number) => Math.abs(place - (formerPlace ?? 0));
  let nearest: number | null = null;
  let start = 0;
  for (const block of blocks) {
    const text = shownTextOf(block);
    for (let index = text.indexOf(words); index >= 0; index = text.indexOf(words, index + 1)) {
      const from = formerPlace === undefined ? withItsBeginning(text, index) : index;
      // What is no prose is one place, however much it holds.
      const place = start + (isProse(block) ? from : 0);
      if (nearest !== null && distance(place) >= distance(nearest)) break;
      nearest = place;
    }
    start += isProse(block) ? text.length + 1 : 1;
  }
  return nearest === null ? null : { ratio: 0, place: nearest };
}
