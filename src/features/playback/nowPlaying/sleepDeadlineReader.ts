type SleepDeadlineReader = () => number | null;

let reader: SleepDeadlineReader | null = null;

/**
 * Sets the function that returns the sleep timer's deadline to players whose caller does not pass it. Null removes the
 * function.
 */
export function setNowPlayingSleepDeadlineReader(next: SleepDeadlineReader | null): void {
  reader = next;
}

export function readNowPlayingSleepEndsAt(): number | null {
  try {
    const endsAt = reader?.();
    return typeof endsAt === 'number' && Number.isFinite(endsAt) && endsAt > 0 ? endsAt : null;
  } catch {
    return null;
  }
}
