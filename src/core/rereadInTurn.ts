/**
 * Turns a burst of news into few readings: one at a time, and one more when something came while it ran. Left to
 * themselves, quick news would cut every reading short, and nothing would ever appear.
 */
export function rereadInTurn(read: () => Promise<unknown>): () => void {
  let isRunning = false;
  let isOutdated = false;

  async function run() {
    isRunning = true;
    do {
      isOutdated = false;
      await read().catch(() => {});
    } while (isOutdated);
    isRunning = false;
  }

  return () => {
    if (isRunning) isOutdated = true;
    else run();
  };
}
