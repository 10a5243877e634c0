type SleepDeadlineReader = () => number | null;

let reader: SleepDeadlineReader | null = null;

/**
 * Sets the function that returns the sleep timer's deadline, or removes it with null. Video players call it to show the
 * deadline on the lock screen, unless they were given a deadline as a prop.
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
