import { TABLE_CELL_SEPARATOR, TABLE_ROW_SEPARATOR } from '@/core/content/plainTextProjection';
import { bareTextOnServer, comparableText } from '../markup/bareText';
import {
  parseInlineKeepingLiterals,
  parseInlineKeepingReferences,
  parseReaderInline,
  readerInlineText,
  type TextParser,
} from '../markup/inline';
import type { ReaderProjectionBlock } from '../ownerDocument/ownerReaderResult';
import { normalizePlainTextV1 } from '../plainText';

const FOOTNOTE_NUMBER = /^\d{1,3} /;
const AMBIGUOUS = /[*_&\\<]|!\[/;

/**
 * Excerpts can only be saved from text that is the same in the projection, the server's plain text. So this parses
 * markup as the server does wherever the projection contains the result. Elsewhere, characters such as the "*" in
 * "2*3*4" and the tags in code are kept.
 */
export function createProjectionParser(projection: ReaderProjectionBlock[]): TextParser {
  let projectedTexts: Set<string> | undefined;
  const collectTexts = () =>
    new Set(
      projection.flatMap(({ blockKind, text }) => {
        const words = comparableText(text);
        return blockKind === 'table'
          ? text
              .split(TABLE_ROW_SEPARATOR)
              .flatMap((row) => row.split(TABLE_CELL_SEPARATOR).map(normalizePlainTextV1))
          : [words, words.replace(FOOTNOTE_NUMBER, '')];
      }),
    );
  const isProjected = (text: string) => {
    projectedTexts ??= collectTexts();
    const words = comparableText(text);
    // Cells of a table may be empty. That must not remove a paragraph.
    return words !== '' && projectedTexts.has(words);
  };
  return {
    parseInline(markup) {
      const inline = parseReaderInline(markup);
      if (!AMBIGUOUS.test(markup) || isProjected(readerInlineText(inline))) return inline;
      const withReferences = markup.includes('&') ? parseInlineKeepingReferences(markup) : [];
      return isProjected(readerInlineText(withReferences))
        ? withReferences
        : parseInlineKeepingLiterals(markup);
    },
    parseCode(code) {
      const text = bareTextOnServer(code);
      return text !== code && !isProjected(code) && isProjected(text) ? text : code;
    },
  };
}
