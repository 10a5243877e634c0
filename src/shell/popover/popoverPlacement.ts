import type { AnchorRect } from '../conversation/useAnchor';

/** The least distance to the edges of the screen, and to what the menu belongs to. */
const EDGE = 12;
const GAP = 6;

export type PopoverAlign = 'start' | 'center' | 'end';

interface Screen {
  width: number;
  height: number;
  /** What the bars of the phone, and its keyboard, cover. */
  safeTop: number;
  safeBottom: number;
}

/** Below the anchor when the menu fits there, else above it; always on the screen, and no higher than that. */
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
