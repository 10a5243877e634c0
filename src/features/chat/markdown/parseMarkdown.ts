import { withoutCommonTags } from '@/core/content/withoutTags';
import { parseInline, type SafeMarkdownInline } from './inline';

// The assistant uses a small part of Markdown: paragraphs, flat lists and code. Everything else stays plain text.

export interface ListItem {
  /** The number as written, such as "3.", or "•". */
  marker: string;
  inline: SafeMarkdownInline[];
}

export type SafeMarkdownBlock = (
  | { kind: 'paragraph'; inline: SafeMarkdownInline[] }
  | { kind: 'list'; items: ListItem[] }
  | { kind: 'code'; value: string }
) & {
  /** The length of the text, with markup. */
  characters: number;
};

interface Line {
  text: string;
  number?: string;
}

interface Place {
  start: number;
  /** The position after the last line; missing while the block may still grow. */
  end?: number;
}

interface Section extends Place {
  kind: 'paragraph' | 'numbered' | 'bulleted' | 'code';
  lines: Line[];
  /** The number of backticks that open a code block. */
  fence: number;
}

const FENCE = /^\s*(`{3,})(.*)$/s;
const LIST_ITEM = /^\s*(?:(\d+)\.|[-+*])\s+(.+)$/s;

/** `item` is the match of `LIST_ITEM`. Null for an empty line. */
function kindOf(words: string, item: RegExpExecArray | null): Section['kind'] | null {
  if (item) return item[1] ? 'numbered' : 'bulleted';
  return words.trim() ? 'paragraph' : null;
}

function parseSections(text: string, from: number): Section[] {
  const sections: Section[] = [];
  let end: number;
  for (let start = from; start <= text.length; start = end) {
    const lineFeed = text.indexOf('\n', start);
    end = (lineFeed === -1 ? text.length : lineFeed) + 1;
    const isBreakLonger = lineFeed > start && text[lineFeed - 1] === '\r';
    const line = text.slice(start, isBreakLonger ? end - 2 : end - 1);

    const last = sections.at(-1);
    const open = last?.end === undefined ? last : undefined;
    const [, marks = '', info = ''] = FENCE.exec(line) ?? [];
    if (open?.kind === 'code') {
      // The code itself may contain shorter fences.
      if (marks.length >= open.fence) open.end = end;
      else open.lines.push({ text: line });
      continue;
    }
    // A line such as "```a```" is code within a paragraph.
    const isFence = marks !== '' && !info.includes('`');
    const words = withoutCommonTags(line);
    const item = isFence ? null : LIST_ITEM.exec(words);
    const kind = isFence ? 'code' : kindOf(words, item);
    // The tags of a paragraph may continue in its next line.
    const content = { text: item?.[2]?.replace(/\n\s*$/, '') ?? line, number: item?.[1] };
    if (open && open.kind === kind) {
      open.lines.push(content);
      continue;
    }
    if (open) open.end = end;
    if (kind) sections.push({ kind, lines: isFence ? [] : [content], fence: marks.length, start });
  }
  return sections;
}

/** Parses the text when it is first rendered, since a long reply is rendered in pieces. */
function lazyInline(text: string, isPartial: boolean) {
  let source: string | null = text;
  let inline: SafeMarkdownInline[] = [];
  return () => {
    if (source !== null) inline = parseInline(source, isPartial);
    source = null;
    return inline;
  };
}

function paragraphText(lines: Line[]): string {
  const written = lines.map(({ text }) => text).join('\n');
  const words = withoutCommonTags(written);
  // A tag that takes up several lines leaves them empty.
  return words === written
    ? words
    : words
        .split('\n')
        .filter((line) => line.trim())
        .join('\n');
}

/**
 * Returns null if no text is left without the tags. `before` is the same block from the previous call. Only its last item
 * may have changed since.
 */
function blockOf(
  { kind, lines }: Section,
  isPartial: boolean,
  before?: SafeMarkdownBlock | null,
): SafeMarkdownBlock | null {
  const characters = lines.reduce((sum, { text }) => sum + text.length, 0);
  if (kind === 'code') return { kind, characters, value: lines.map(({ text }) => text).join('\n') };
  if (kind === 'paragraph') {
    const text = paragraphText(lines);
    if (text === '') return null;
    const inline = lazyInline(text, isPartial);
    return {
      kind,
      characters,
      get inline() {
        return inline();
      },
    };
  }
  const whole = before?.kind === 'list' ? before.items.slice(0, -1) : [];
  const items = lines.slice(whole.length).map(({ text, number }, index, { length }) => ({
    marker: number ? `${number}.` : '•',
    inline: parseInline(text, isPartial && index === length - 1),
  }));
  return { kind: 'list', characters, items: [...whole, ...items] };
}

/**
 * Parses a text that grows. Each call parses only the new text and the last open block. Earlier blocks and items stay
 * the same objects, so that they do not render again.
 */
export function createMarkdownParser(): (markdown: string, isPartial?: boolean) => SafeMarkdownBlock[] {
  let text = '';
  let parsed: (Place & { block: SafeMarkdownBlock | null })[] = [];

  return (markdown, isPartial = false) => {
    if (!(markdown.slice(0, text.length) === text)) [text, parsed] = ['', []];
    const kept = parsed.filter(({ end = Number.POSITIVE_INFINITY }) => end <= text.length);
    const from = parsed[kept.length]?.start ?? kept.at(-1)?.end ?? 0;
    const before = parsed[kept.length];
    text = markdown;
    for (const section of parseSections(text, from)) {
      const isSame = section.start === before?.start;
      // Do not store the section's lines: they would keep the whole text of this step in memory.
      kept.push({
        start: section.start,
        end: section.end,
        block: blockOf(section, isPartial && section.end === undefined, isSame ? before.block : undefined),
      });
    }
    parsed = kept;
    return parsed.flatMap(({ block }) => block ?? []);
  };
}

export const parseSafeMarkdown = (markdown: string): SafeMarkdownBlock[] => createMarkdownParser()(markdown);

const wordsOf = (inline: SafeMarkdownInline[]): string =>
  inline.map((piece) => (piece.kind === 'link' ? piece.label : piece.value)).join('');

const itemWords = ({ marker, inline }: ListItem) =>
  marker === '•' ? wordsOf(inline) : `${marker} ${wordsOf(inline)}`;

/** The text that screen readers read. */
export const safeMarkdownAccessibilityText = (blocks: SafeMarkdownBlock[]): string =>
  blocks
    .map((block) => {
      if (block.kind === 'code') return block.value;
      return block.kind === 'list' ? block.items.map(itemWords).join('，') : wordsOf(block.inline);
    })
    .join('\n');

export const replyAnnouncement = (markdown: string): string =>
  `助理说：${safeMarkdownAccessibilityText(parseSafeMarkdown(markdown))}`;
