import { startTimeout } from './startTimeout';

/** Waits for `work` until the time limit. After that, `work` still continues. */
export async function waitAtMost(limitMs: number, work: Promise<unknown>): Promise<void> {
  let stopTimer = () => {};
  const limit = new Promise<void>((resolve) => {
    stopTimer = startTimeout(resolve, limitMs);
  });
  try {
    await Promise.race([work, limit]);
  } finally {
    stopTimer();
  }
}

/** The same for work whose failure changes nothing. Never rejects. */
export const waitUntilSettled = (limitMs: number, work: Promise<unknown>): Promise<void> =>
  waitAtMost(
    limitMs,
    work.catch(() => {}),
  );
