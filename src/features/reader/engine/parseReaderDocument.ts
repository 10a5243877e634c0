import type { ReaderBlock } from './block';
import { parseInlineKeepingLiterals, parseReaderPlainInline, type TextParser } from './markup/inline';
import { parseMarkup } from './markup/parseMarkup';
import { splitPlainTextPresentation } from './plainText';

const AS_WRITTEN: TextParser = { parseInline: parseInlineKeepingLiterals, parseCode: (code) => code };

/** Parses a plain text, or one in the reading markup, into blocks. Every line of the text is part of a block. */
export function parseReaderDocument(
  text: string,
  { markdown = false, parser = AS_WRITTEN } = {},
): ReaderBlock[] {
  if (!/\S/.test(text)) return [];
  if (markdown) return parseMarkup(text, parser);
  return splitPlainTextPresentation(text).map((run) => ({
    kind: 'paragraph',
    inline: parseReaderPlainInline(run.text),
    sourceScalarStart: run.start,
    presentationBreakBefore: run.breakBefore,
  }));
}
