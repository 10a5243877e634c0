import { TABLE_CELL_SEPARATOR, TABLE_ROW_SEPARATOR } from '@/core/content/plainTextProjection';
import type { ReaderInlineSpan } from '../block';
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

/** The ways to parse a paragraph: first as the server does. Each further one keeps more characters as written. */
const PARSERS = [parseReaderInline, parseInlineKeepingReferences, parseInlineKeepingLiterals];
const PARSERS_WITHOUT_REFERENCES = [parseReaderInline, parseInlineKeepingLiterals];

/**
 * Removed tags may leave empty lines. The server's text has all of them, or lacks those at the ends, or has none. Returns
 * the paragraph in these three forms.
 */
function withFewerEmptyLines(markup: string): string[] {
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
      const parsers = markup.includes('&') ? PARSERS : PARSERS_WITHOUT_REFERENCES;
      let asWritten: ReaderInlineSpan[] = [];
      for (const form of withFewerEmptyLines(markup)) {
        for (const parse of parsers) {
          const inline = parse(form);
          if (isProjected(readerInlineText(inline))) return inline;
          if (form === markup) asWritten = inline;
        }
      }
      return asWritten;
    },
    parseCode(code) {
      const text = bareTextOnServer(code);
      return text !== code && isProjected(text) ? text : code;
    },
  };
}
