import { tableProjectionText } from '@/core/content/plainTextProjection';
import { unicodeScalarLength, utf8ByteLength } from '@/core/content/unicodeLength';
import type { PlainTextProjection, ProjectionBlock } from '@/core/contract/records/documents';

const BLOCK_GAP = '\n\n';

type Block = Pick<ProjectionBlock, 'blockKind' | 'text'>;

const CODE_OR_TAG = /`[^`]*`|<[^<>]*>/g;
const LINK_OR_IMAGE = /!?\[([^\]]*)\]\([^)]*\)/g;
const FOOTNOTE_MARK = /\[\^(\d+)\]/g;
const STYLED = /(\*\*|__|~~|`|\*|_)(.+?)\1/g;

const wordsOf = (text: string) =>
  text
    .replace(CODE_OR_TAG, (found) => (found.startsWith('`') ? found : ''))
    .replace(LINK_OR_IMAGE, '$1')
    .replace(FOOTNOTE_MARK, '$1')
    .replace(STYLED, '$2');

const cellsOf = (row: string) =>
  row
    .replace(/^\||\|$/g, '')
    .split('|')
    .map((cell) => wordsOf(cell.trim()));

/** Fenced code, a table, or any other line that is not blank. */
const PARTS = /^```\w*\n[\s\S]*?^```$|^\|.*\|(?:\n\|.*\|)*$|^.*\S.*$/gm;

/** The blocks that contain text, without markup. Images, diagrams and dividers contain none. */
function blocksOf(markdown: string): Block[] {
  return (markdown.match(PARTS) ?? []).flatMap((part): Block[] => {
    const [, language, code] = /^```(\w*)\n([\s\S]*)\n```$/.exec(part) ?? [];
    if (code !== undefined) return language === 'mermaid' ? [] : [{ blockKind: 'code', text: code }];
    if (part.startsWith('|')) {
      const rows = part.split('\n').filter((row) => !/^[|:\s-]+$/.test(row));
      return [{ blockKind: 'table', text: tableProjectionText(rows.map(cellsOf)) }];
    }
    if (/^(!\[.*\)|---+|\*\*\*+)$/.test(part)) return [];
    const words = part.replace(/^\[\^(\d+)\]:/, '$1').replace(/^(#{1,6}|>|\d+[.)]|[-+*])\s+/, '');
    const text = wordsOf(words);
    return text.trim() === '' ? [] : [{ blockKind: 'prose', text }];
  });
}

/** The plain text of a document and its blocks, as the server sends it for excerpts. */
export function projectMarkdown(markdown: string): PlainTextProjection {
  const blocks = blocksOf(markdown);
  const text = blocks.map((block) => block.text).join(BLOCK_GAP);
  let next = 0;
  return {
    schemaVersion: 'plain-text-v1',
    text,
    scalarLength: unicodeScalarLength(text),
    utf8ByteLength: utf8ByteLength(text),
    blocks: blocks.map((block, blockIndex) => {
      const start = next;
      const scalarLength = unicodeScalarLength(block.text);
      next = start + scalarLength + BLOCK_GAP.length;
      return {
        ...block,
        blockIndex,
        start,
        end: start + scalarLength,
        scalarLength,
        utf8ByteLength: utf8ByteLength(block.text),
      };
    }),
  };
}
