import type { ReaderInlineSpan } from '../engine/block';
import { readerFootnoteSuperscript } from '../engine/spokenText';

// Footnote references are displayed as superscript numbers. All other text is displayed as written.

/** Keeps the number on the same line as the word before it. */
const WORD_JOINER = '\u2060';

export const shownSpan = ({ style, text }: ReaderInlineSpan): string =>
  style === 'footnote-ref' ? `${WORD_JOINER}${readerFootnoteSuperscript(text)}` : text;

export const shownText = (inline: readonly ReaderInlineSpan[]): string => inline.map(shownSpan).join('');

/**
 * Converts an index between the written and the displayed text. Inside a footnote reference, it moves to the start or
 * the end of the reference, as `edge` says.
 */
function translate(
  inline: readonly ReaderInlineSpan[],
  index: number,
  edge: 'start' | 'end',
  lengths: (span: ReaderInlineSpan) => [from: number, to: number],
): number {
  let from = 0;
  let to = 0;
  for (const span of inline) {
    const [fromLength, toLength] = lengths(span);
    const isInside = index < from + fromLength || (edge === 'end' && index === from + fromLength);
    if (isInside) {
      if (span.style !== 'footnote-ref') return to + index - from;
      return index === from || edge === 'start' ? to : to + toLength;
    }
    from += fromLength;
    to += toLength;
  }
  return to;
}

export const writtenIndex = (inline: readonly ReaderInlineSpan[], shown: number, edge: 'start' | 'end') =>
  translate(inline, shown, edge, (span) => [shownSpan(span).length, span.text.length]);

export const shownIndex = (inline: readonly ReaderInlineSpan[], written: number, edge: 'start' | 'end') =>
  translate(inline, written, edge, (span) => [span.text.length, shownSpan(span).length]);
