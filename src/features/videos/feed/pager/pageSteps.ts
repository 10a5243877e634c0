// How many pages a hand moves the list in a browser: one at a time, however hard it throws.

/** In points. Less is a finger that only rests. */
const DRAG_START = 10;
/** In points a millisecond, from where the finger came down to where it lifts. A slower drag counts by its length. */
const FLICK_SPEED = 0.25;

/** The way a finger leads that has gone `dy` down the screen: back when that is more than 0. */
export function stepOfDrag(dx: number, dy: number, durationMs: number, pageHeight: number): -1 | 0 | 1 {
  const distance = Math.abs(dy);
  if (Math.abs(dx) > distance) return 0;
  const isFlick = distance >= DRAG_START && distance >= FLICK_SPEED * durationMs;
  if (!isFlick && distance < pageHeight / 2) return 0;
  return dy > 0 ? -1 : 1;
}

/** A wheel or a touch pad that has been still for this long has ended its turn. */
const TURN_ENDS_MS = 150;
/** Somebody who keeps turning sees each page for this long at least. */
const STEP_MS = 400;
/** What a wheel reports at least for one of its notches. The throw of a touch pad fades out below it. */
const NOTCH = 50;

/** Answers each move of a wheel with the way it leads: one page for one turn, however far the wheel is thrown. */
export function createWheelSteps() {
  let last = { delta: 0, at: Number.NEGATIVE_INFINITY };
  let steppedAt = Number.NEGATIVE_INFINITY;
  return (delta: number, at: number): -1 | 0 | 1 => {
    const isOther = Math.sign(delta) !== Math.sign(last.delta) || at - last.at > TURN_ENDS_MS;
    const isKeptUp = Math.abs(delta) >= Math.max(NOTCH, Math.abs(last.delta)) && at - steppedAt >= STEP_MS;
    last = { delta, at };
    if (delta === 0 || !(isOther || isKeptUp)) return 0;
    steppedAt = at;
    return delta < 0 ? -1 : 1;
  };
}
