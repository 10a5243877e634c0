type SleepDeadlineReader = () => number | null;

let reader: SleepDeadlineReader | null = null;

/** Tells players that are not handed the sleep timer's deadline where to read it; null takes the reader away. */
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
