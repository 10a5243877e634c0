/** A sentence of a text, in the units of strings. */
export interface SentenceRange {
  start: number;
  end: number;
}

// The full stop of Latin scripts ends no sentence: "3.5" and "e.g." go on. After a real end it belongs to it.
const SENTENCE = /[^。！？；…!?;]*(?:[。！？；…!?;][」』”’"'）)》】.。！？；…!?;]*|$)/gu;

/** The sentences of a text, one after the other without a gap. */
export function sentenceRanges(text: string): SentenceRange[] {
  const ranges: SentenceRange[] = [];
  for (const { 0: sentence, index } of text.matchAll(SENTENCE)) {
    if (sentence) ranges.push({ start: index, end: index + sentence.length });
  }
  return ranges;
}

/** The sentence that holds the character, or the one nearest to it. */
export function sentenceAt(text: string, index: number): SentenceRange | null {
  const ranges = sentenceRanges(text);
  return ranges.find(({ end }) => index < end) ?? ranges.at(-1) ?? null;
}
