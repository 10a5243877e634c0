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

/** Where a text has to open for these words to be in view; null when it does not have them. */
export function positionOfWords(blocks: readonly ReaderBlock[], words: string): ReadingPosition | null {
  if (!words) return null;
  let place = 0;
  for (const block of blocks) {
    const text = shownTextOf(block);
    const index = text.indexOf(words);
    // What is no prose is one place, however much it holds.
    if (index >= 0) return { ratio: 0, place: place + (isProse(block) ? index : 0) };
    place += isProse(block) ? text.length + 1 : 1;
  }
  return null;
}
