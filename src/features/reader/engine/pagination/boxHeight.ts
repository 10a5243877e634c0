import { dynamicType, spacing, typographyScale } from '@/ui/primitives/tokens';
import type { ReaderAtomicBlock } from '../block';
import type { ReaderSettings } from '../settings';
import { readerCodeType, readerTableType } from './blockLayout';
import { readerLineEnd } from './readerLineEnd';

// Estimates the heights of blocks that cannot be split. A page reserves this height. Where it has less, the block
// scrolls.

const LINE = 1;
const FRAME = 2 * LINE;

/** The minimum width of a table cell, including its padding. */
export const READER_CELL_WIDTH = 120;
const TABLE_BUTTON_HEIGHT = 48;

const DIVIDER_HEIGHT = 32;
const MAX_PICTURE_HEIGHT = 252;
const MIN_PICTURE_HEIGHT = 120;
const PICTURE_SHAPE = 16 / 9;
/**
 * The card in place of an image that may not be loaded: its fixed part, and its lines, which grow with the system's
 * text size.
 */
const REFUSED_PICTURE_FRAME = 64;
const REFUSED_PICTURE_LINES = 100;

/** The width of the note above an unsupported diagram, in characters. */
const UNDRAWN_NOTE = 46;

interface Room extends Pick<ReaderSettings, 'fontSize' | 'lineHeight'> {
  /** The width of the text column. */
  column: number;
  fontScale: number;
}

const sum = (heights: readonly number[]) => heights.reduce((total, height) => total + height, 0);

function linesOf(text: string, width: number, fontSize: number): number {
  let lines = 0;
  for (let at = 0; at < text.length; at = readerLineEnd(text, at, width / fontSize)) lines += 1;
  return Math.max(1, lines);
}

export function readerBoxHeight(block: ReaderAtomicBlock, { column, fontScale, ...type }: Room): number {
  // These blocks stop growing at this text size. Only running text has no limit.
  const scale = Math.min(fontScale, dynamicType.uiMaxScale);
  const { size, lineHeight } = typographyScale.caption;
  const caption = lineHeight * scale;
  const captionLines = (text: string, width: number) => linesOf(text, width, size * scale) * caption;

  switch (block.kind) {
    case 'divider':
      return DIVIDER_HEIGHT;
    case 'image': {
      const { uri, alt, title } = block.image;
      if (!uri) return REFUSED_PICTURE_FRAME + REFUSED_PICTURE_LINES * scale;
      const width = column - FRAME - 2 * spacing[2];
      const picture = Math.max(MIN_PICTURE_HEIGHT, width / PICTURE_SHAPE);
      const words = captionLines(alt || title || '', width - 16 - spacing[2]);
      return Math.min(MAX_PICTURE_HEIGHT, FRAME + 3 * spacing[2] + picture + words);
    }
    case 'code':
      return FRAME + 2 * spacing[3] + block.text.split('\n').length * readerCodeType(type).lineHeight * scale;
    case 'table': {
      const { fontSize, lineHeight: line } = readerTableType(type);
      const columns = Math.max(...block.rows.map((cells) => cells.length));
      const cell = Math.max(READER_CELL_WIDTH, (column - FRAME - 2 * spacing[2]) / columns) - 2 * spacing[2];
      const rows = block.rows.map(
        (cells) =>
          Math.max(...cells.map((text) => linesOf(text, cell, fontSize * scale))) * line * scale +
          2 * spacing[2] +
          LINE,
      );
      return FRAME + 2 * spacing[2] + sum(rows) + TABLE_BUTTON_HEIGHT;
    }
    case 'mermaid': {
      const { supported, edges, source, direction } = block.diagram;
      const width = column - FRAME - 2 * spacing[3];
      const frame = FRAME + 2 * spacing[3];
      if (!supported) {
        const note = Math.ceil((UNDRAWN_NOTE * size * scale) / width);
        return frame + (note + source.trimEnd().split('\n').length) * caption + spacing[2];
      }
      const arrow = typographyScale.callout.lineHeight * scale;
      const isUpright = direction === 'TB' || direction === 'BT';
      const boxWidth = (isUpright ? width : (width - arrow) / 2 - spacing[2]) - FRAME - 2 * spacing[2];
      const box = (text: string) => captionLines(text, boxWidth) + FRAME + 2 * spacing[2];
      const rows = edges.map(({ from, to }) =>
        isUpright ? box(from) + box(to) + arrow + 2 * spacing[2] : Math.max(box(from), box(to)),
      );
      return frame + caption + sum(rows) + rows.length * spacing[2];
    }
  }
}
