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

export function splitPlainTextPresentation(text: string): PlainTextRun[] {
  const runs: PlainTextRun[] = [];
  let offset = 0;
  let breakBefore: PlainTextRun['breakBefore'] = 'none';
  const add = (from: number, to?: number) => {
    const run = text.slice(from, to);
    if (run === '') return;
    const start = offset;
    offset += unicodeScalarLength(run);
    runs.push({ text: run, start, end: offset, breakBefore });
  };

  let index = 0;
  for (const { 0: lineBreaks, index: at } of text.matchAll(LINE_BREAKS)) {
    add(index, at);
    if (runs.length > 0) breakBefore = isOneBreak(lineBreaks) ? 'hard-line' : 'paragraph';
    index = at + lineBreaks.length;
    offset += lineBreaks.length;
  }
  add(index);
  return runs;
}
