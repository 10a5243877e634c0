import { withoutReferences } from '@/core/content/characterReferences';
import { createEmphasisRule, literalText, unescaped } from '@/core/content/emphasis';
import { findLongCode } from '@/core/content/replaceOutsideCode';

/** A piece of a line. Pieces are not nested: marks inside a piece stay plain text. */
export type SafeMarkdownInline =
  { kind: 'text' | 'code' | 'emphasis'; value: string } | { kind: 'link'; label: string; url: string };

const EMPHASIS = ['***', '**', '__', '*', '_'];

/** The characters with which markup may begin. */
const MARKS = '\\&![`*_';
const REFERENCE_HERE = /&#?\w+;/y;

/** A single "*" between letters is a multiplication sign, not emphasis: the assistant writes "单价*数量". */
const { opens, closes } = createEmphasisRule(/[\p{L}\p{N}()]/u);

/**
 * Finds the next position of a mark. The text is searched only once for each mark, as long as `from` never decreases.
 */
function createSearch(text: string) {
  const found = new Map<string, number>();
  return (mark: string, from: number): number => {
    let at = found.get(mark) ?? -1;
    if (at < from) {
      at = text.indexOf(mark, from);
      while (at !== -1 && EMPHASIS.includes(mark) && !closes(mark, text, at)) at = text.indexOf(mark, at + 1);
      if (at === -1) at = Number.POSITIVE_INFINITY;
      found.set(mark, at);
    }
    return at;
  };
}

/** `isPartial` means that more text will arrive: a mark that is still open at the end then counts as closed there. */
export function parseInline(text: string, isPartial = false): SafeMarkdownInline[] {
  const next = createSearch(text);
  const longCode = findLongCode(text);
  const pieces: SafeMarkdownInline[] = [];
  let plain = '';
  let at = 0;

  /** Finds the target of a link or image whose label starts at `from`. */
  function targetAfter(from: number) {
    const start = next('](', from);
    if (start > text.length) return null;
    const end = Math.min(next(')', start + 2), text.length);
    return isPartial || end < text.length ? { start, end } : null;
  }
  function add(piece: SafeMarkdownInline, end: number) {
    if (plain) pieces.push({ kind: 'text', value: plain });
    plain = '';
    pieces.push(piece);
    at = end;
  }

  while (at < text.length) {
    if (!MARKS.includes(text.charAt(at))) {
      plain += text[at];
      at += 1;
      continue;
    }
    if (text[at] === '\\') {
      const pair = text.slice(at, at + 2);
      plain += unescaped(pair);
      at += 2;
      continue;
    }
    if (text[at] === '&') {
      REFERENCE_HERE.lastIndex = at;
      const [reference] = REFERENCE_HERE.exec(text) ?? ['&'];
      plain += withoutReferences(reference);
      at += reference.length;
      continue;
    }
    const image = text.startsWith('![', at) ? targetAfter(at + 2) : null;
    if (image) {
      plain += literalText(text.slice(at + 2, image.start));
      at = image.end + 1;
      continue;
    }
    const link = text[at] === '[' ? targetAfter(at + 1) : null;
    if (link) {
      const label = literalText(text.slice(at + 1, link.start));
      if (link.end === text.length) {
        // The address is still incomplete.
        plain += label;
        break;
      }
      const url = text.slice(link.start + 2, link.end);
      add({ kind: 'link', label, url }, link.end + 1);
      continue;
    }
    const code = longCode.get(at);
    if (code) {
      const value = text.slice(at + code.marks, code.end - code.marks);
      add({ kind: 'code', value }, code.end);
      continue;
    }
    const mark =
      text[at] === '`' ? '`' : EMPHASIS.find((each) => text.startsWith(each, at) && opens(each, text, at));
    if (mark) {
      const start = at + mark.length;
      const close = next(mark, start);
      const end = isPartial && mark.length > 1 ? Math.min(close, text.length) : close;
      if (end <= text.length && (mark === '`' || end > start)) {
        const value = text.slice(start, end);
        const isCode = mark === '`';
        add(
          isCode ? { kind: 'code', value } : { kind: 'emphasis', value: literalText(value) },
          end + mark.length,
        );
        continue;
      }
    }
    plain += text[at];
    at += 1;
  }
  if (plain) pieces.push({ kind: 'text', value: plain });
  return pieces;
}
