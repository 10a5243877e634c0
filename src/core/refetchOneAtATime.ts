/**
 * Turns a burst of news into few readings: one at a time, and one more when something came while it ran. Left to
 * themselves, quick news would cut every reading short, and nothing would ever appear. `read` is told how much is new
 * since the last time, and with a `pauseMs` it waits that long for more.
 */
export function refetchOneAtATime(
  read: (news: number) => Promise<unknown>,
  pauseMs = 0,
): (news?: number) => void {
  let isRunning = false;
  let waiting = 0;

  async function run() {
    isRunning = true;
    do {
      if (pauseMs > 0) await new Promise((resolve) => setTimeout(resolve, pauseMs));
      const news = waiting;
      waiting = 0;
      await read(news).catch(() => {});
    } while (waiting > 0);
    isRunning = false;
  }

  return (news = 1) => {
    waiting += news;
    if (!isRunning) run();
  };
}
