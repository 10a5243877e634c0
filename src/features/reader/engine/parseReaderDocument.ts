import type { ReaderBlock } from './block';
import { parseReaderPlainInline } from './markup/inline';
import { parseMarkup } from './markup/parseMarkup';
import { splitPlainTextPresentation } from './plainText';

/** The blocks of a plain text, or of one in the reading markup. Every line of it ends up in some block. */
export function parseReaderDocument(text: string, { markdown = false } = {}): ReaderBlock[] {
  if (!/\S/.test(text)) return [];
  if (markdown) return parseMarkup(text);
  return splitPlainTextPresentation(text).map((run) => ({
    kind: 'paragraph',
    inline: parseReaderPlainInline(run.text),
    sourceScalarStart: run.start,
    presentationBreakBefore: run.breakBefore,
  }));
}
