import { isProse, type ReaderAtomicBlock, type ReaderBlock, type ReaderProseBlock } from '../block';
import { createInlineCutter, readerInlineText } from '../markup/inline';
import type { ReaderPage, ReaderPageItem } from '../page';
import type { ReaderSettings } from '../settings';
import {
  readerAuthoredGapBefore,
  readerCharacterWidth,
  readerColumnWidth,
  readerCompactGapPx,
  readerProseIndent,
  readerProseType,
} from './blockLayout';
import { readerBoxHeight } from './boxHeight';
import type { MeasuredLines } from './measuredLines';
import { readerLineEnd } from './readerLineEnd';

type Typography = Pick<ReaderSettings, 'fontSize' | 'lineHeight' | 'letterSpacing' | 'pageWidth'>;

export interface ReaderPaginationOptions extends Typography {
  /** The size of the page, in points. */
  width: number;
  height: number;
  /** `pagePaddingVerticalPx` is kept free above and below the text, and `bottomSafetyPx` below it in addition. */
  pagePaddingVerticalPx?: number;
  bottomSafetyPx?: number;
  /** The minimum space between paragraphs. */
  paragraphSpacingPx?: number;
  /** The system's text size, as a factor. */
  fontScale?: number;
  /** The lines that the device has measured. All others are estimated. */
  measured?: MeasuredLines;
}

const MIN_UNITS_PER_LINE = 4;
/** A paragraph with fewer lines on the page gives none of them to the next page. */
const MIN_LINES_TO_SHARE = 3;
/** A table below the heading of its page shrinks to the remaining height, but not to less than this. */
const MIN_BOX_HEIGHT = 120;

const positive = (value: number | undefined) => (value && Number.isFinite(value) && value > 0 ? value : 0);

export const readerPageContentHeight = ({
  height,
  pagePaddingVerticalPx,
  bottomSafetyPx,
}: Pick<ReaderPaginationOptions, 'height' | 'pagePaddingVerticalPx' | 'bottomSafetyPx'>): number =>
  Math.max(1, height - 2 * positive(pagePaddingVerticalPx) - positive(bottomSafetyPx));

/** The blocks of a text with the places where they start. They are the same for every size of the text. */
export interface PlacedText {
  blocks: readonly ReaderBlock[];
  /** The running text of each block; empty for the others. */
  texts: readonly string[];
  starts: readonly number[];
  end: number;
}

export function placeBlocks(blocks: readonly ReaderBlock[]): PlacedText {
  const texts: string[] = [];
  const starts: number[] = [];
  let end = 0;
  for (const block of blocks) {
    const text = isProse(block) ? readerInlineText(block.inline) : '';
    texts.push(text);
    starts.push(end);
    end += text.length + 1;
  }
  return { blocks, texts, starts, end };
}

/** The index of the block that contains the character at `place`. */
export function blockAt(place: number, starts: PlacedText['starts']): number {
  let low = 0;
  let high = starts.length - 1;
  while (low < high) {
    const middle = Math.ceil((low + high) / 2);
    if ((starts[middle] ?? 0) <= place) low = middle;
    else high = middle - 1;
  }
  return low;
}

/** Creates single pages of a text. Every page gets at least one line or block, even if it is too small for it. */
export function createPaginator(
  { blocks, texts, starts, end: textEnd }: PlacedText,
  options: ReaderPaginationOptions,
) {
  const { width, fontSize, lineHeight, letterSpacing, measured } = options;
  const pageHeight = readerPageContentHeight(options);
  const fontScale = Math.min(4, Math.max(0.5, positive(options.fontScale) || 1));
  const column = readerColumnWidth(width, options, fontScale);
  const gaps = {
    fontSize,
    lineHeight,
    floorPx: options.paragraphSpacingPx,
    compactPx: readerCompactGapPx(fontSize * fontScale),
  };
  const bodyLine = Math.round(fontSize * lineHeight) * fontScale;
  const heightOf = (block: ReaderAtomicBlock) =>
    Math.min(pageHeight, readerBoxHeight(block, { fontSize, lineHeight, column, fontScale }));

  /** Where the text ends; 0 while the page has no size, so that no pages are created. */
  const length = width > 0 && options.height > 0 ? textEnd : 0;

  /** Returns a function from the index where a line starts to the index where it ends, both counted in the block. */
  function lineEnds(block: ReaderProseBlock, text: string, start: number) {
    const type = readerProseType(block, options);
    const character = readerCharacterWidth({ fontSize: type.fontSize, letterSpacing }, fontScale);
    const indent = readerProseIndent(block) * readerCharacterWidth(options, fontScale);
    const units = Math.max(MIN_UNITS_PER_LINE, (column - indent) / character);
    return (at: number) => {
      const end = measured?.ends.get(start + at);
      return end === undefined ? readerLineEnd(text, at, units) : end - start;
    };
  }

  /** The slicer of the last block is reused, because pages are mostly created in order. */
  let last = { index: -1, end: 0, cutInline: createInlineCutter([]) };
  function slice(block: ReaderProseBlock, index: number, from: number, to: number): ReaderProseBlock {
    if (from === 0 && to === texts[index]?.length) return block;
    if (last.index !== index || last.end > from) {
      last = { index, end: 0, cutInline: createInlineCutter(block.inline) };
    }
    last.end = to;
    return { ...block, inline: last.cutInline(from, to) };
  }

  return {
    length,
    /** The place where the block that contains `place` starts. */
    startOfBlock: (place: number): number => starts[blockAt(place, starts)] ?? 0,
    /** The page that starts with the character at `place`, and ends before the one at `until` or earlier. */
    pageFrom(place: number, until = length, height = pageHeight): ReaderPage {
      const items: ReaderPageItem[] = [];
      let used = 0;
      const finish = (end: number): ReaderPage => ({ start: place, end: Math.min(end, until), items });

      for (let index = blockAt(place, starts); index < blocks.length; index += 1) {
        const block = blocks[index];
        const start = starts[index] ?? 0;
        if (!block || start >= until) break;
        const gap = items.length === 0 ? 0 : readerAuthoredGapBefore(block, gaps);
        const room = height - used - gap;

        if (!isProse(block)) {
          if (start < place) continue;
          const isBelowHeading =
            items.every((item) => item.block.kind === 'heading') && room >= MIN_BOX_HEIGHT;
          const box = isBelowHeading ? Math.min(room, heightOf(block)) : heightOf(block);
          if (items.length > 0 && box > room) return finish(start);
          items.push({
            block,
            start,
            whole: [],
            from: 0,
            lines: [],
            begins: true,
            ends: true,
            gap,
            height: box,
          });
          used += gap + box;
          continue;
        }

        const text = texts[index] ?? '';
        const from = Math.max(0, place - start);
        const end = Math.min(text.length, until - start);
        if (from >= end) continue;
        const line = readerProseType(block, options).lineHeight * fontScale;
        const lineEnd = lineEnds(block, text, start);
        const next = blocks[index + 1];
        if (block.kind === 'heading' && next && items.length > 0) {
          // A heading moves to the next page unless the next block, or its first line, fits below it.
          let lines = 0;
          for (let at = 0; at < text.length; at = lineEnd(at)) lines += 1;
          const heightBelow =
            readerAuthoredGapBefore(next, gaps) + (isProse(next) ? bodyLine : heightOf(next));
          if (lines * line + heightBelow > room) return finish(start);
        }

        const maxLines = Math.floor(room / line);
        if (maxLines < 1 && items.length > 0) return finish(start);
        const lines: number[] = [];
        let to = from;
        while (to < end && lines.length < Math.max(1, maxLines)) {
          lines.push(start + to);
          to = Math.min(end, lineEnd(to));
        }
        // Move one more line to the next page, so that the last line of the paragraph is not alone there.
        if (to < end && lines.length >= MIN_LINES_TO_SHARE && lineEnd(to) === text.length) {
          to = (lines.pop() ?? 0) - start;
        }
        const ends = to === text.length;
        items.push({
          block: slice(block, index, from, to),
          start: start + from,
          whole: block.inline,
          from,
          lines,
          begins: from === 0,
          ends,
          gap,
          height: lines.length * line,
        });
        if (!ends) return finish(start + to);
        used += gap + lines.length * line;
      }
      return finish(length);
    },
  };
}

export type Paginator = ReturnType<typeof createPaginator>;
