import type { LayoutRectangle } from 'react-native';
import type { ReaderTextHandle } from '../text/ReaderRichInlineText';

export interface Overflow {
  left: number;
  right: number;
}

interface PlacedBlock {
  isProse: boolean;
  frame?: LayoutRectangle;
  /** The position of the text within the block. */
  text?: LayoutRectangle;
  handle?: ReaderTextHandle | null;
  /** How much of a scrolling block is hidden on each side. */
  overflow?: Overflow;
}

/**
 * Stores where the blocks of a page are, to find the one at a point. Points are counted from the top left corner of the
 * page area.
 */
export function createPageMap() {
  const blocks: PlacedBlock[] = [];
  let column: Pick<LayoutRectangle, 'x' | 'y' | 'width'> = { x: 0, y: 0, width: 0 };

  /** Blocks are laid out in any order, so the ones before this block may still be unknown. */
  const at = (index: number): PlacedBlock => {
    while (blocks.length <= index) blocks.push({ isProse: false });
    return blocks[index] as PlacedBlock;
  };

  /** The index of the image, table or other block without running text at a point; null when there is none. */
  function atomicAt(x: number, y: number): number | null {
    if (x < column.x || x > column.x + column.width) return null;
    const below = y - column.y;
    const index = blocks.findIndex(
      ({ isProse, frame }) => !isProse && frame && below >= frame.y && below < frame.y + frame.height,
    );
    return index < 0 ? null : index;
  }

  return {
    /** Removes the blocks that only a previous, longer page had. */
    truncate(count: number) {
      blocks.length = Math.min(blocks.length, count);
    },
    setColumnFrame(frame: LayoutRectangle) {
      column = frame;
    },
    setBlockFrame(index: number, isProse: boolean, frame: LayoutRectangle) {
      Object.assign(at(index), { isProse, frame });
    },
    setTextFrame(index: number, frame: LayoutRectangle) {
      at(index).text = frame;
    },
    setTextHandle(index: number, handle: ReaderTextHandle | null) {
      at(index).handle = handle;
    },
    setOverflow(index: number, overflow: Overflow) {
      at(index).overflow = overflow;
    },

    /** Returns false when the page contains no text. */
    focusFirst(): boolean {
      const text = blocks.find(({ handle }) => handle)?.handle;
      text?.takeFocus();
      return text !== undefined;
    },
    atomicAt,
    overflowAt: (x: number, y: number): Overflow | undefined => blocks[atomicAt(x, y) ?? -1]?.overflow,

    /** Selects the sentence at a point. Between two blocks the upper one counts, and above all of them the first. */
    selectAt(x: number, y: number): boolean {
      const below = y - column.y;
      const texts = blocks.filter(({ isProse, frame, handle }) => isProse && frame && handle);
      const block = texts.findLast(({ frame }) => frame && frame.y <= below) ?? texts[0];
      if (!block?.frame || !block.handle) return false;
      const { frame, text, handle } = block;
      return handle.selectAt(x - column.x - frame.x - (text?.x ?? 0), below - frame.y - (text?.y ?? 0));
    },
  };
}

export type PageMap = ReturnType<typeof createPageMap>;
