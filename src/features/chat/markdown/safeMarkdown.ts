import { parseInline, type SafeMarkdownInline } from './inline';

// The assistant writes in a small dialect: paragraphs, flat lists and code. Everything else stays text, and tags go.

export type SafeMarkdownBlock =
  | { kind: 'paragraph'; inline: SafeMarkdownInline[] }
  | { kind: 'list'; ordered: boolean; items: SafeMarkdownInline[][] }
  | { kind: 'code'; value: string };

interface Place {
  start: number;
  /** Behind the line that ended it. */
  end?: number;
}

interface Section extends Place {
  kind: 'paragraph' | 'numbered' | 'bulleted' | 'code';
  lines: string[];
}

const LIST_ITEM = /^\s*(?:(\d+)\.|[-+*])\s+(.+)$/s;

/** Takes away all from a "<" to the next ">". A "<" that stays has no ">" behind it. */
function withoutTags(text: string): string {
  let kept = '';
  for (let at = 0; ; ) {
    const open = text.indexOf('<', at);
    const close = open === -1 ? -1 : text.indexOf('>', open);
    if (close === -1) return kept + text.slice(at);
    kept += text.slice(at, open);
    at = close + 1;
  }
}

function readSections(text: string, from: number): Section[] {
  const sections: Section[] = [];
  let end: number;
  for (let start = from; start <= text.length; start = end) {
    const lineFeed = text.indexOf('\n', start);
    end = (lineFeed === -1 ? text.length : lineFeed) + 1;
    const isBreakLonger = lineFeed > start && text[lineFeed - 1] === '\r';
    const line = text.slice(start, isBreakLonger ? end - 2 : end - 1);

    const last = sections.at(-1);
    const open = last?.end === undefined ? last : undefined;
    const isFence = line.trimStart().startsWith('```');
    if (open?.kind === 'code') {
      if (isFence) open.end = end;
      else open.lines.push(line);
      continue;
    }
    const item = isFence ? null : LIST_ITEM.exec(line);
    const kind = isFence ? 'code' : item ? (item[1] ? 'numbered' : 'bulleted') : line.trim() && 'paragraph';
    const content = item?.[2] ?? line;
    if (open && open.kind === kind) {
      open.lines.push(content);
      continue;
    }
    if (open) open.end = end;
    if (kind) sections.push({ kind, lines: isFence ? [] : [content], start });
  }
  return sections;
}

function blockOf({ kind, lines }: Section): SafeMarkdownBlock {
  if (kind === 'code') return { kind, value: lines.join('\n') };
  if (kind === 'paragraph') return { kind, inline: parseInline(lines.join('\n')) };
  return { kind: 'list', ordered: kind === 'numbered', items: lines.map(parseInline) };
}

/**
 * Reads a text that grows. What it has grown by is read, and the block that this may belong to; blocks before that
 * stay the same objects.
 */
export function createMarkdownReader(): (markdown: string) => SafeMarkdownBlock[] {
  let source = '';
  let text = '';
  let read: (Place & { block: SafeMarkdownBlock })[] = [];

  return (markdown) => {
    if (!(markdown.slice(0, source.length) === source)) [source, text, read] = ['', '', []];
    const added = markdown.slice(source.length);
    source = markdown;

    // With its ">" a tag that was open takes away what has been text until now.
    const openTag = added.includes('>') ? text.indexOf('<') : -1;
    const same = openTag === -1 ? text : text.slice(0, openTag);
    text = same + withoutTags(text.slice(same.length) + added);

    const kept = read.filter(({ end = Number.POSITIVE_INFINITY }) => end <= same.length);
    const from = read[kept.length]?.start ?? kept.at(-1)?.end ?? 0;
    for (const section of readSections(text, from)) {
      // Lines would keep the whole text of this step in memory.
      kept.push({ start: section.start, end: section.end, block: blockOf(section) });
    }
    read = kept;
    return read.map(({ block }) => block);
  };
}

export const parseSafeMarkdown = (markdown: string): SafeMarkdownBlock[] => createMarkdownReader()(markdown);

const wordsOf = (inline: SafeMarkdownInline[]): string =>
  inline.map((piece) => (piece.kind === 'link' ? piece.label : piece.value)).join('');

/** How the blocks are read out. */
export const safeMarkdownAccessibilityText = (blocks: SafeMarkdownBlock[]): string =>
  blocks
    .map((block) => {
      if (block.kind === 'code') return block.value;
      return block.kind === 'list' ? block.items.map(wordsOf).join('，') : wordsOf(block.inline);
    })
    .join('\n');
