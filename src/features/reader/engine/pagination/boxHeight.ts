import { dynamicType, spacing, typographyScale } from '@/ui/primitives/tokens';
import type { ReaderAtomicBlock } from '../block';
import type { ReaderSettings } from '../settings';
import { readerCodeType, readerTableType } from './blockLayout';
import { readerLineEnd } from './readerLineEnd';

// Estimates the heights of blocks that cannot be split. A page reserves this height. Where it has less, the block
// scrolls.

const BORDER = 1;
const BORDERS = 2 * BORDER;

/** The minimum width of a table cell, including its padding. */
export const READER_CELL_WIDTH = 120;
const TABLE_BUTTON_HEIGHT = 48;

const DIVIDER_HEIGHT = 32;
const MAX_IMAGE_HEIGHT = 252;
const MIN_IMAGE_HEIGHT = 120;
const IMAGE_ASPECT_RATIO = 16 / 9;
/**
 * The card in place of an image that may not be loaded: its fixed part, and its lines, which grow with the system's
 * text size.
 */
const BLOCKED_IMAGE_PADDING = 64;
const BLOCKED_IMAGE_TEXT = 100;

/** The width of the note above an unsupported diagram, in characters. */
const NOTE_WIDTH = 46;

interface Layout extends Pick<ReaderSettings, 'fontSize' | 'lineHeight'> {
  /** The width of the text column. */
  column: number;
  fontScale: number;
}

const sum = (heights: readonly number[]) => heights.reduce((total, height) => total + height, 0);

function countLines(text: string, width: number, fontSize: number): number {
  let lines = 0;
  for (let at = 0; at < text.length; at = readerLineEnd(text, at, width / fontSize)) lines += 1;
  return Math.max(1, lines);
}

export function readerBoxHeight(block: ReaderAtomicBlock, { column, fontScale, ...type }: Layout): number {
  // These blocks stop growing at this text size. Only running text has no limit.
  const scale = Math.min(fontScale, dynamicType.uiMaxScale);
  const { size, lineHeight } = typographyScale.caption;
  const caption = lineHeight * scale;
  const captionLines = (text: string, width: number) => countLines(text, width, size * scale) * caption;

  switch (block.kind) {
    case 'divider':
      return DIVIDER_HEIGHT;
    case 'image': {
      const { uri, alt, title } = block.image;
      if (!uri) return BLOCKED_IMAGE_PADDING + BLOCKED_IMAGE_TEXT * scale;
      const width = column - BORDERS - 2 * spacing[2];
      const imageHeight = Math.max(MIN_IMAGE_HEIGHT, width / IMAGE_ASPECT_RATIO);
      const captionHeight = captionLines(alt || title || '', width - 16 - spacing[2]);
      return Math.min(MAX_IMAGE_HEIGHT, BORDERS + 3 * spacing[2] + imageHeight + captionHeight);
    }
    case 'code':
      return (
        BORDERS + 2 * spacing[3] + block.text.split('\n').length * readerCodeType(type).lineHeight * scale
      );
    case 'table': {
      const { fontSize, lineHeight: line } = readerTableType(type);
      const columns = Math.max(...block.rows.map((cells) => cells.length));
      const cell =
        Math.max(READER_CELL_WIDTH, (column - BORDERS - 2 * spacing[2]) / columns) - 2 * spacing[2];
      const rows = block.rows.map(
        (cells) =>
          Math.max(...cells.map((text) => countLines(text, cell, fontSize * scale))) * line * scale +
          2 * spacing[2] +
          BORDER,
      );
      return BORDERS + 2 * spacing[2] + sum(rows) + TABLE_BUTTON_HEIGHT;
    }
    case 'mermaid': {
      const { supported, edges, source, direction } = block.diagram;
      const width = column - BORDERS - 2 * spacing[3];
      const frame = BORDERS + 2 * spacing[3];
      if (!supported) {
        const noteLines = Math.ceil((NOTE_WIDTH * size * scale) / width);
        return frame + (noteLines + source.trimEnd().split('\n').length) * caption + spacing[2];
      }
      const arrow = typographyScale.callout.lineHeight * scale;
      const isVertical = direction === 'TB' || direction === 'BT';
      const boxWidth = (isVertical ? width : (width - arrow) / 2 - spacing[2]) - BORDERS - 2 * spacing[2];
      const box = (text: string) => captionLines(text, boxWidth) + BORDERS + 2 * spacing[2];
      const rows = edges.map(({ from, to }) =>
        isVertical ? box(from) + box(to) + arrow + 2 * spacing[2] : Math.max(box(from), box(to)),
      );
      return frame + caption + sum(rows) + rows.length * spacing[2];
    }
  }
}
