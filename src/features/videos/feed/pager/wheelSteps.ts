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
