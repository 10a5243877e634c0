/** Seeking to the very end would start the next video or track. */
const BEFORE_END_SEC = 5;

interface SeekBar {
  positionSec: number;
  durationSec: number;
  /** The step of the arrow keys. */
  stepSec: number;
}

/** Further keys of a seek bar in browsers. Without them, they would scroll the page or open another video. */
export function seekKeys(
  { positionSec, durationSec, stepSec }: SeekBar,
  seek: (positionSec: number) => void,
) {
  const lastSec = Math.max(positionSec, durationSec - BEFORE_END_SEC);
  const pageSec = Math.max(2 * stepSec, durationSec / 10);
  return {
    Home: () => seek(0),
    End: () => seek(lastSec),
    PageUp: () => seek(Math.min(lastSec, positionSec + pageSec)),
    PageDown: () => seek(Math.max(0, positionSec - pageSec)),
  };
}
