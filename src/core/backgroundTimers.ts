type Timer = ReturnType<typeof setTimeout>;

const pending = new Map<Timer, { action: () => void; dueAt: number; dueByClock: number }>();

function stop(timer?: Timer) {
  if (timer === undefined) return;
  clearTimeout(timer);
  pending.delete(timer);
}

/**
 * Timers for work that has to continue in the background. Android suspends the app's own timers there, but a video
 * player that is playing still sends events, and `runOverdueTimers` uses these to run the timers that are due.
 */
export const backgroundTimers = {
  setTimeout(action: () => void, ms: number): Timer {
    const timer = setTimeout(() => {
      pending.delete(timer);
      action();
    }, ms);
    pending.set(timer, { action, dueAt: performance.now() + ms, dueByClock: Date.now() + ms });
    return timer;
  },
  clearTimeout: stop,
};

/**
 * Call this with each event of a video player. A timer is due as soon as one of two clocks says so: `performance.now()`
 * stops while the phone sleeps, and the phone's clock may be set back.
 */
export function runOverdueTimers(): void {
  const now = performance.now();
  const clock = Date.now();
  const overdue = [...pending].filter(([, timer]) => timer.dueAt <= now || timer.dueByClock <= clock);
  for (const [timer, { action }] of overdue) {
    // An action before this one may have cleared the timer.
    if (!pending.has(timer)) continue;
    stop(timer);
    action();
  }
}
