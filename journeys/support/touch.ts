import type { Page } from '@playwright/test';

interface Point {
  x: number;
  y: number;
}

const FRAME_MS = 16;

/** Fingers on the glass, with the speed of a hand. */
export async function createTouch(page: Page) {
  const session = await page.context().newCDPSession(page);

  /** Puts the fingers down where their ways begin, moves them along and lifts them. */
  async function move(ways: { from: Point; to: Point }[], durationMs: number) {
    const fingersAt = (share: number) =>
      ways.map(({ from, to }, id) => ({
        id,
        x: from.x + (to.x - from.x) * share,
        y: from.y + (to.y - from.y) * share,
      }));
    await session.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: fingersAt(0) });
    const start = performance.now();
    for (let share = 0; share < 1; ) {
      await new Promise((next) => setTimeout(next, FRAME_MS));
      share = Math.min(1, (performance.now() - start) / durationMs);
      await session.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: fingersAt(share) });
    }
    await session.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  }

  return {
    swipe: (from: Point, to: Point, durationMs = 200) => move([{ from, to }], durationMs),

    /** Two fingers that part or come together around a point; the distances are between them. */
    pinch(centre: Point, fromDistance: number, toDistance: number, durationMs = 300) {
      const finger = (distance: number) => ({ x: centre.x, y: centre.y + distance / 2 });
      const ways = [1, -1].map((side) => ({
        from: finger(side * fromDistance),
        to: finger(side * toDistance),
      }));
      return move(ways, durationMs);
    },

    async hold(point: Point, durationMs = 700) {
      await move([{ from: point, to: point }], durationMs);
    },
  };
}

export type Touch = Awaited<ReturnType<typeof createTouch>>;
