// Calculates the scroll position of a row of chips that is wider than the screen.

/** The row may be this many points off without a visible difference. */
const TOLERANCE = 1;

interface Extent {
  x: number;
  width: number;
}

/** Returns the scroll offset that puts a chip in the middle, as far as the ends of the row allow. */
export function activeChipScrollX(chip: Extent, viewportWidth: number, contentWidth: number): number {
  const centred = chip.x + chip.width / 2 - viewportWidth / 2;
  return Math.max(0, Math.min(centred, contentWidth - viewportWidth));
}

/** Returns at which ends there are more chips. */
export function edgeFadeVisibility(offset: number, viewportWidth: number, contentWidth: number) {
  const overflows = viewportWidth > 0 && contentWidth > viewportWidth + TOLERANCE;
  return {
    left: overflows && offset > TOLERANCE,
    right: overflows && offset + viewportWidth < contentWidth - TOLERANCE,
  };
}
