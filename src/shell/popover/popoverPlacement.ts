import type { AnchorRect } from '../conversation/useAnchor';

/** The minimum distances to the edges of the screen, and to the anchor. */
const EDGE = 12;
const GAP = 6;

export type PopoverAlign = 'start' | 'center' | 'end';

interface Screen {
  width: number;
  height: number;
  /** The heights that are covered by the system's bars and the keyboard. */
  safeTop: number;
  safeBottom: number;
}

/** Places the menu below its anchor if it fits there, or else above. It never extends beyond the screen. */
export function popoverPlacement(
  anchor: AnchorRect,
  menu: { width: number; height: number },
  screen: Screen,
  align: PopoverAlign,
): { top: number; left: number; width: number; maxHeight: number } {
  const width = Math.min(menu.width, Math.max(0, screen.width - 2 * EDGE));
  const highest = screen.safeTop + EDGE;
  const lowest = screen.height - screen.safeBottom - EDGE;
  const below = anchor.y + anchor.height + GAP;
  const wished = below + menu.height <= lowest ? below : anchor.y - GAP - menu.height;
  const top = Math.max(highest, Math.min(wished, lowest - menu.height));

  const room = anchor.width - width;
  const start = anchor.x + { start: 0, center: room / 2, end: room }[align];
  const left = Math.max(EDGE, Math.min(start, screen.width - EDGE - width));
  return { top, left, width, maxHeight: Math.max(0, lowest - highest) };
}
