import type { Locator, Page } from '@playwright/test';

interface Point {
  x: number;
  y: number;
}

const FRAME_MS = 16;
const PAUSE_MS = 100;
/** Time between the two taps of a double tap. */
const SECOND_TAP_MS = 120;

/** Simulates fingers that move with the speed of a hand. */
export async function createTouch(page: Page) {
  const session = await page.context().newCDPSession(page);

  /** Puts the fingers down at the start of their paths, moves them along and lifts them. */
  async function move(paths: { from: Point; to: Point }[], durationMs: number) {
    const fingersAt = (progress: number) =>
      paths.map(({ from, to }, id) => ({
        id,
        x: from.x + (to.x - from.x) * progress,
        y: from.y + (to.y - from.y) * progress,
      }));
    const start = Date.now();
    // With its own timestamps, a swipe keeps its speed on a busy machine.
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', progress: number) =>
      session.send('Input.dispatchTouchEvent', {
        type,
        timestamp: (start + progress * durationMs) / 1000,
        touchPoints: type === 'touchEnd' ? [] : fingersAt(progress),
      });
    // Does not wait for the browser between the moves: such pauses would take the speed out of a swipe.
    const sent = [touch('touchStart', 0)];
    for (let progress = 0; progress < 1; ) {
      await new Promise((next) => setTimeout(next, FRAME_MS));
      progress = Math.min(1, (Date.now() - start) / durationMs);
      sent.push(touch('touchMove', progress));
    }
    await Promise.all([...sent, touch('touchEnd', 1)]);
    // Chromium sends no click for a touch that comes sooner than this. No user is that fast.
    await page.waitForTimeout(PAUSE_MS);
  }

  /**
   * Playwright sees a change of the page before the browser draws it, and until then, the app may still ignore a gesture.
   * A user touches only what was drawn.
   */
  const untilDrawn = () =>
    page.evaluate(() => new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn))));

  return {
    swipe: (from: Point, to: Point, durationMs = 200) => move([{ from, to }], durationMs),

    /** Moves two fingers apart or together around a point. The distances are between the fingers. */
    async pinch(centre: Point, fromDistance: number, toDistance: number, durationMs = 300) {
      await untilDrawn();
      const finger = (distance: number) => ({ x: centre.x, y: centre.y + distance / 2 });
      const paths = [1, -1].map((side) => ({
        from: finger(side * fromDistance),
        to: finger(side * toDistance),
      }));
      await move(paths, durationMs);
    },

    /** The time counts from the moment when the browser has handled the touch, so a busy machine does not shorten it. */
    async hold(point: Point, durationMs = 700) {
      await untilDrawn();
      await session.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [point] });
      await page.waitForTimeout(durationMs);
      await session.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
      await page.waitForTimeout(PAUSE_MS);
    },

    /** The second tap does not wait until the browser has handled the first one, so it is in time on a busy machine. */
    async tapTwice(target: Locator) {
      await target.tap({ trial: true });
      const box = await target.boundingBox();
      if (!box) throw new Error('There is nothing to tap.');
      const [x, y] = [box.x + box.width / 2, box.y + box.height / 2];
      const tap = () => [
        session.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x, y }] }),
        session.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] }),
      ];
      const first = tap();
      await new Promise((next) => setTimeout(next, SECOND_TAP_MS));
      await Promise.all([...first, ...tap()]);
    },
  };
}

export type Touch = Awaited<ReturnType<typeof createTouch>>;
