/**
 * Returns a function to call for each event. Only one refetch runs at a time: events that arrive meanwhile cause one
 * more afterwards. Cancelling the running refetch for each event could mean that none ever finishes. `refetch` gets the
 * number of new events. With `pauseMs`, it waits that long for more of them first.
 */
export function refetchOneAtATime(
  refetch: (eventCount: number) => Promise<unknown>,
  pauseMs = 0,
): (eventCount?: number) => void {
  let isRunning = false;
  let newEvents = 0;

  async function run() {
    isRunning = true;
    do {
      if (pauseMs > 0) await new Promise((resolve) => setTimeout(resolve, pauseMs));
      const eventCount = newEvents;
      newEvents = 0;
      await refetch(eventCount).catch(() => {});
    } while (newEvents > 0);
    isRunning = false;
  }

  return (eventCount = 1) => {
    newEvents += eventCount;
    if (!isRunning) run();
  };
}
