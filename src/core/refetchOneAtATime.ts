/**
 * Returns a function to call for each event. Only one refetch runs at a time: events that arrive meanwhile cause one
 * more afterwards. Cancelling the running refetch for each event could mean that none ever finishes. `refetch` gets the
 * number of new events. With `pauseMs`, it waits that long for more of them first.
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
