import { isProse, type ReaderBlock, type ReaderProseBlock } from '../block';
import type { ReaderSettings } from '../settings';

// Sizes in points. What is drawn has to agree with what the pages were cut for, so both take them from here.

/** The share of the page's width that text takes. */
export const READER_COLUMN_SHARE: Record<ReaderSettings['pageWidth'], number> = {
  narrow: 0.72,
  medium: 0.84,
  wide: 0.94,
};
/** The line beside a quotation, and the space between the two. */
export const READER_QUOTE_RULE = 2;
export const READER_QUOTE_PADDING = 12;
const MIN_MARKER_WIDTH = 32;

type Type = Pick<ReaderSettings, 'fontSize' | 'lineHeight'>;

/** The column in which the marker of a list item stands; `fontSize` is the size in which it is drawn. */
export const readerMarkerWidth = (marker: string, fontSize: number): number =>
  Math.max(MIN_MARKER_WIDTH, Math.ceil(marker.length * 0.5 * fontSize + 8));

/** What stands beside the text of a block. */
export function readerProseInset(block: ReaderProseBlock, fontSize: number): number {
  if (block.kind === 'blockquote') return READER_QUOTE_RULE + READER_QUOTE_PADDING;
  return block.kind === 'list-item' && block.marker ? readerMarkerWidth(block.marker, fontSize) : 0;
}

/** The size of a block's text, and the height of its lines. */
export function readerProseType(block: ReaderProseBlock, { fontSize, lineHeight }: Type): Type {
  const factor = block.kind === 'heading' ? (block.level > 2 ? 1.1 : 1.25) : 1;
  const size = factor === 1 ? fontSize : Math.round(fontSize * factor);
  return { fontSize: size, lineHeight: Math.round(size * lineHeight) };
}

/** Code and tables are set a little smaller than text. */
export const readerCodeType = ({ fontSize, lineHeight }: Type): Type => ({
  fontSize: Math.max(12, fontSize - 3),
  lineHeight: Math.max(18, Math.round(fontSize * lineHeight) - 4),
});

export const readerTableType = ({ fontSize, lineHeight }: Type): Type => ({
  fontSize: Math.max(12, fontSize - 2),
  lineHeight: Math.round(fontSize * lineHeight),
});

/** The space between two paragraphs: a line, and at least `floor`. */
export const readerBlockGapPx = (fontSize: number, lineHeight: number, floor = 0): number =>
  Math.max(floor, Math.round(fontSize * lineHeight) || 0);

export const readerCompactGapPx = (fontSize: number): number => Math.max(12, Math.round(fontSize * 0.75));

/** The space above a block that is not the first. Paragraphs stand apart; lists and pictures keep closer. */
export function readerAuthoredGapBefore(
  block: ReaderBlock,
  { fontSize, lineHeight, floorPx, compactPx }: Type & { floorPx?: number; compactPx: number },
): number {
  const isClose =
    !isProse(block) ||
    block.kind === 'list-item' ||
    (block.kind === 'paragraph' && block.presentationBreakBefore === 'none');
  return isClose ? compactPx : readerBlockGapPx(fontSize, lineHeight, floorPx);
}
