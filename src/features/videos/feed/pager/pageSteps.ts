// How far a swipe or the mouse wheel moves the list in a browser: one page at a time, however strong it is.

/** In points. A shorter movement is no flick. */
const DRAG_START = 10;
/** The lowest average speed of a flick, in points per millisecond. A slower drag has to cover half a page. */
const FLICK_SPEED = 0.25;

/**
 * Returns the direction in which a drag moves the list: back if `dy` is positive, because the finger has moved down.
 */
export function stepOfDrag(dx: number, dy: number, durationMs: number, pageHeight: number): -1 | 0 | 1 {
  const distance = Math.abs(dy);
  if (Math.abs(dx) > distance) return 0;
  const isFlick = distance >= DRAG_START && distance >= FLICK_SPEED * durationMs;
  if (!isFlick && distance < pageHeight / 2) return 0;
  return dy > 0 ? -1 : 1;
}

/** After a pause of this length, a new turn of the wheel starts. */
const TURN_ENDS_MS = 150;
/** While the user keeps turning the wheel, each page is shown for at least this long. */
const STEP_MS = 400;
/** A mouse wheel reports at least this much per notch. Towards the end of its momentum, a touch pad reports less. */
const NOTCH = 50;

/** Turns wheel events into steps of the list. One turn moves one page, however far the wheel has scrolled. */
export function createWheelSteps() {
  let last = { delta: 0, at: Number.NEGATIVE_INFINITY };
  let steppedAt = Number.NEGATIVE_INFINITY;
  return (delta: number, at: number): -1 | 0 | 1 => {
    const isNewTurn = Math.sign(delta) !== Math.sign(last.delta) || at - last.at > TURN_ENDS_MS;
    const isContinued = Math.abs(delta) >= Math.max(NOTCH, Math.abs(last.delta)) && at - steppedAt >= STEP_MS;
    last = { delta, at };
    if (delta === 0 || !(isNewTurn || isContinued)) return 0;
    steppedAt = at;
    return delta < 0 ? -1 : 1;
  };
}
