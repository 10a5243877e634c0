/** A piece of a line of text. Nothing nests: what stands inside is taken as it is. */
export type SafeMarkdownInline =
  { kind: 'text' | 'code' | 'emphasis'; value: string } | { kind: 'link'; label: string; url: string };

/** Where a mark stands next. Asked from left to right, it goes through the text once for each mark. */
function createSearch(text: string) {
  const found = new Map<string, number>();
  return (mark: string, from: number): number => {
    let at = found.get(mark) ?? -1;
    if (at < from) {
      at = text.indexOf(mark, from);
      if (at === -1) at = Number.POSITIVE_INFINITY;
      found.set(mark, at);
    }
    return at;
  };
}

const EMPHASIS = ['**', '__', '*', '_'];

export function parseInline(text: string): SafeMarkdownInline[] {
  const next = createSearch(text);
  const pieces: SafeMarkdownInline[] = [];
  let plain = '';
  let at = 0;

  /** Where the target of a link or picture lies whose words begin at `from`. */
  function targetAfter(from: number) {
    const start = next('](', from);
    const end = start < text.length ? next(')', start + 2) : start;
    return end < text.length ? { start, end } : null;
  }
  function add(piece: SafeMarkdownInline, end: number) {
    if (plain) pieces.push({ kind: 'text', value: plain });
    plain = '';
    pieces.push(piece);
    at = end;
  }

  while (at < text.length) {
    const picture = text.startsWith('![', at) ? targetAfter(at + 2) : null;
    if (picture) {
      plain += text.slice(at + 2, picture.start);
      at = picture.end + 1;
      continue;
    }
    const link = text[at] === '[' ? targetAfter(at + 1) : null;
    if (link) {
      const label = text.slice(at + 1, link.start);
      add({ kind: 'link', label, url: text.slice(link.start + 2, link.end) }, link.end + 1);
      continue;
    }
    const mark = text[at] === '`' ? '`' : EMPHASIS.find((each) => text.startsWith(each, at));
    if (mark) {
      const start = at + mark.length;
      const end = next(mark, start);
      if (end < text.length && (mark === '`' || end > start)) {
        add({ kind: mark === '`' ? 'code' : 'emphasis', value: text.slice(start, end) }, end + mark.length);
        continue;
      }
    }
    plain += text[at];
    at += 1;
  }
  if (plain) pieces.push({ kind: 'text', value: plain });
  return pieces;
}
