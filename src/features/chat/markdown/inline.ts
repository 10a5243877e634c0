import { createEmphasisRule, unescaped } from '@/core/content/emphasis';

/** A piece of a line of text. Nothing nests: what stands inside is taken as it is. */
export type SafeMarkdownInline =
  { kind: 'text' | 'code' | 'emphasis'; value: string } | { kind: 'link'; label: string; url: string };

const EMPHASIS = ['***', '**', '__', '*', '_'];

/** An assistant also multiplies words: "单价*数量". */
const { opens, closes } = createEmphasisRule(/[\p{L}\p{N}()]/u);

/** Where a mark stands next. Asked from left to right, it goes through the text once for each mark. */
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

/** Of a partial text more is to come: a mark that is open at its end is read as if it were closed there. */
export function parseInline(text: string, isPartial = false): SafeMarkdownInline[] {
  const next = createSearch(text);
  const pieces: SafeMarkdownInline[] = [];
  let plain = '';
  let at = 0;

  /** Where the target of a link or picture lies whose words begin at `from`. */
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
    if (text[at] === '\\') {
      const pair = text.slice(at, at + 2);
      plain += unescaped(pair);
      at += 2;
      continue;
    }
    const picture = text.startsWith('![', at) ? targetAfter(at + 2) : null;
    if (picture) {
      plain += text.slice(at + 2, picture.start);
      at = picture.end + 1;
      continue;
    }
    const link = text[at] === '[' ? targetAfter(at + 1) : null;
    if (link) {
      const label = unescaped(text.slice(at + 1, link.start));
      if (link.end === text.length) {
        // Nobody knows yet where it leads.
        plain += label;
        break;
      }
      add({ kind: 'link', label, url: text.slice(link.start + 2, link.end) }, link.end + 1);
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
          isCode ? { kind: 'code', value } : { kind: 'emphasis', value: unescaped(value) },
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
