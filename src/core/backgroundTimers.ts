type Timer = ReturnType<typeof setTimeout>;

const waiting = new Map<Timer, { action: () => void; dueAt: number }>();

function stop(timer?: Timer) {
  if (timer === undefined) return;
  clearTimeout(timer);
  waiting.delete(timer);
}

/**
 * Timers for what has to go on behind other apps. Android stands the app's own ones still there, but a video that plays
 * goes on reporting, and its reports do what is overdue.
 */
export const backgroundTimers = {
  setTimeout(action: () => void, ms: number): Timer {
    const timer = setTimeout(() => {
      waiting.delete(timer);
      action();
    }, ms);
    waiting.set(timer, { action, dueAt: Date.now() + ms });
    return timer;
  },
  clearTimeout: stop,
};

/** Called with each report of a video's player. */
export function runOverdueTimers(): void {
  const now = Date.now();
  const overdue = [...waiting].filter(([, { dueAt }]) => dueAt <= now);
  for (const [timer, { action }] of overdue) {
    // One before it may have called it off.
    if (!waiting.has(timer)) continue;
    stop(timer);
    action();
  }
}
