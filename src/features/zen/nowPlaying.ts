type DeadlineReader = () => number | null;

let readDeadline: DeadlineReader | null = null;

/** Tells players that are not handed the sleep timer's deadline where to read it; null takes the reader away. */
export function setNowPlayingSleepDeadlineReader(reader: DeadlineReader | null): void {
  readDeadline = reader;
}

export function readNowPlayingSleepEndsAt(): number | null {
  try {
    const endsAt = readDeadline?.();
    return endsAt && Number.isFinite(endsAt) && endsAt > 0 ? endsAt : null;
  } catch {
    return null;
  }
}
