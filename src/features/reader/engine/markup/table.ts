import { normalizePlainTextV1 } from '../plainText';
import { type InlineParser, readerInlineText } from './inline';

const TOKENS = /\\\||\||`+|[^\\|`]+|\\/g;
const BACKTICKS = /`+/g;
const RULE = /^:?-+:?$/;

/** The cells of a line as written. A "|" in code or after a backslash belongs to its cell. */
export function splitTableRow(line: string): string[] {
  const trimmed = line.trim().replace(/^\|/, '');
  const row = trimmed.endsWith('|') && !trimmed.endsWith('\\|') ? trimmed.slice(0, -1) : trimmed;
  if (!/[`\\]/.test(row)) return row.split('|');

  // The index of the last run of backticks for each length. Code that opens there, or later, is never closed.
  const lastRuns = new Map<number, number>();
  for (const { 0: run, index } of row.matchAll(BACKTICKS)) lastRuns.set(run.length, index);

  const cells: string[] = [];
  let cell = '';
  let openCode = 0;
  for (const { 0: token, index } of row.matchAll(TOKENS)) {
    if (token.startsWith('`')) {
      if (token.length === openCode) openCode = 0;
      else if (openCode === 0 && (lastRuns.get(token.length) ?? 0) > index) openCode = token.length;
    }
    if (openCode === 0 && token === '|') {
      cells.push(cell);
      cell = '';
    } else {
      cell += openCode === 0 && token === '\\|' ? '|' : token;
    }
  }
  return [...cells, cell];
}

const isRule = (line: string) => splitTableRow(line).every((cell) => RULE.test(cell.trim()));

/** The table whose header is in line `at`, and the line after the table; null when there is none. */
export function readTable(
  lines: string[],
  at: number,
  readInline: InlineParser,
): { rows: string[][]; next: number } | null {
  const header = lines[at] ?? '';
  const rule = lines[at + 1] ?? '';
  if (!header.includes('|') || !rule.includes('|') || !isRule(rule)) return null;
  if (splitTableRow(header).length !== splitTableRow(rule).length) return null;
  let next = at + 2;
  while (lines[next]?.includes('|')) next += 1;
  const cellText = (cell: string) => normalizePlainTextV1(readerInlineText(readInline(cell.trim())));
  const rows = [header, ...lines.slice(at + 2, next)].map((line) => splitTableRow(line).map(cellText));
  return { rows, next };
}
