import { unicodeScalarLength } from '@/core/content/unicodeLength';

const HORIZONTAL_SPACE = /[\t \u00a0\u1680\u2000-\u200a\u202f\u205f\u3000]/g;
const HORIZONTAL_SPACES = new RegExp(`${HORIZONTAL_SPACE.source}+`, 'g');
const LINE_BREAKS = /[\r\n]+/g;

/** The form in which texts are compared: repeated spaces and the encoding of accents make no difference. */
export const normalizePlainTextV1 = (text: string): string =>
  text
    .normalize('NFC')
    .split('\n')
    .map((line) => line.replace(HORIZONTAL_SPACES, ' ').trim())
    .join('\n');

/**
 * The characters that all versions of a text have. Where a tag was removed, only some of them have empty lines or
 * indentation.
 */
export const lettersOf = (text: string): string => text.replace(/\s+/g, '');

/** Replaces every space and tab with a plain space. The length of the text stays the same. */
export const foldHorizontalWhitespaceScalars = (text: string): string => text.replace(HORIZONTAL_SPACE, ' ');

/** The text between two line breaks. Offsets count Unicode characters; `end` is exclusive. */
export interface PlainTextRun {
  text: string;
  start: number;
  end: number;
  /** One line break before the run is a "hard-line", several are a "paragraph". The first run has "none". */
  breakBefore: 'none' | 'hard-line' | 'paragraph';
}

const isOneBreak = (lineBreaks: string) => lineBreaks.length === 1 || lineBreaks === '\r\n';

/** Returns a function that returns the next run of a text at each call, and null at the end. */
export function createRunReader(text: string): () => PlainTextRun | null {
  let index = 0;
  let offset = 0;
  let breakBefore: PlainTextRun['breakBefore'] = 'none';
  return function read() {
    if (index >= text.length) return null;
    LINE_BREAKS.lastIndex = index;
    const found = LINE_BREAKS.exec(text);
    const words = text.slice(index, found?.index);
    const lineBreaks = found?.[0] ?? '';
    const start = offset;
    const end = start + unicodeScalarLength(words);
    const run = { text: words, start, end, breakBefore };
    index += words.length + lineBreaks.length;
    offset = end + lineBreaks.length;
    if (words === '') return read();
    breakBefore = isOneBreak(lineBreaks) ? 'hard-line' : 'paragraph';
    return run;
  };
}

export function splitPlainTextPresentation(text: string): PlainTextRun[] {
  const runs: PlainTextRun[] = [];
  const read = createRunReader(text);
  for (let run = read(); run; run = read()) runs.push(run);
  return runs;
}
