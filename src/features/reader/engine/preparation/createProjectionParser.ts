import { TABLE_CELL_SEPARATOR, TABLE_ROW_SEPARATOR } from '@/core/content/plainTextProjection';
import { bareText, bareTextOnServer } from '../markup/bareText';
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

/** Parses a paragraph as the server does, and then with more and more characters as written. */
const READINGS = [parseReaderInline, parseInlineKeepingReferences, parseInlineKeepingLiterals];

/** Removed tags may have left empty lines, of which the server's text lacks those at the ends, or all. */
function formsOf(markup: string): string[] {
  const text = bareText(markup);
  if (!/^\s*\n|\n\s*(?:\n|$)/.test(text)) return [markup];
  const lines = text.replace(/^\s*\n/, '').trimEnd();
  return [markup, lines, lines.replace(/\n\s*\n/g, '\n')];
}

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
        const words = normalizePlainTextV1(text);
        return blockKind === 'table'
          ? text
              .split(TABLE_ROW_SEPARATOR)
              .flatMap((row) => row.split(TABLE_CELL_SEPARATOR).map(normalizePlainTextV1))
          : [words, words.replace(FOOTNOTE_NUMBER, '')];
      }),
    );
  const isProjected = (text: string) => {
    projectedTexts ??= collectTexts();
    // Cells of a table may be empty. That must not remove a paragraph.
    return text !== '' && projectedTexts.has(normalizePlainTextV1(text));
  };
  return {
    parseInline(markup) {
      if (!AMBIGUOUS.test(markup)) return parseReaderInline(markup);
      for (const form of formsOf(markup)) {
        for (const parse of READINGS) {
          const inline = parse(form);
          if (isProjected(readerInlineText(inline))) return inline;
        }
      }
      return parseInlineKeepingLiterals(markup);
    },
    parseCode(code) {
      const text = bareTextOnServer(code);
      return text !== code && isProjected(text) ? text : code;
    },
  };
}
