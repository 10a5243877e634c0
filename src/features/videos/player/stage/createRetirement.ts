import { farewells } from './farewells';
import type { VideoEngine } from './videoEngine';

/** How many players may wait for their release while the newest has not shown yet whether it works. */
const KEPT_WHILE_UNSETTLED = 3;

/** Players that are out of use. Their release takes a moment of the phone's, so it waits until the screen is drawn. */
export function createRetirement(isInBackground: () => boolean) {
  const retired: VideoEngine[] = [];
  let kept = 0;
  let frame: number | null = null;
  let timer: ReturnType<typeof setTimeout> | undefined;

  const releaseOldest = (count: number) => {
    for (const engine of retired.splice(0, count)) engine.release();
  };

  return {
    add(engine: VideoEngine): void {
      // There nothing is drawn that could be waited for.
      if (isInBackground()) farewells.putOff(engine.release);
      else retired.push(engine);
    },

    releaseSoon(isSettled: boolean): void {
      kept = isSettled ? 0 : KEPT_WHILE_UNSETTLED;
      if (retired.length <= kept || frame !== null) return;
      frame = requestAnimationFrame(() => {
        timer = setTimeout(() => {
          frame = null;
          releaseOldest(Math.max(0, retired.length - kept));
        });
      });
    },

    releaseAll(): void {
      if (frame !== null) cancelAnimationFrame(frame);
      clearTimeout(timer);
      frame = null;
      releaseOldest(retired.length);
    },
  };
}
