// Where a row of chips stands that is wider than the phone.

/** As far as the row may be off without anybody noticing. */
const TOLERANCE = 1;

interface Extent {
  x: number;
  width: number;
}

/** How far to scroll so that a chip stands in the middle, as far as the ends of the row allow. */
export function activeChipScrollX(chip: Extent, viewportWidth: number, contentWidth: number): number {
  const centred = chip.x + chip.width / 2 - viewportWidth / 2;
  return Math.max(0, Math.min(centred, contentWidth - viewportWidth));
}

/** At which ends more chips lie. */
export function edgeFadeVisibility(offset: number, viewportWidth: number, contentWidth: number) {
  const overflows = viewportWidth > 0 && contentWidth > viewportWidth + TOLERANCE;
  return {
    left: overflows && offset > TOLERANCE,
    right: overflows && offset + viewportWidth < contentWidth - TOLERANCE,
  };
}
