/** The pauses between the tries of one track. */
const PAUSES_MS = [0, 1_000, 2_000, 4_000];
const TRIES = PAUSES_MS.length + 1;
/** A short queue is gone through more than once. */
const FEWEST_FAILURES = 3 * TRIES;

export type FailureStep =
  { kind: 'try-again'; afterMs: number } | { kind: 'next-track' } | { kind: 'give-up' };

/** What follows when playing has failed so many times in a row, without a second of sound between. */
export function nextStepAfterFailure(failures: number, queueLength: number): FailureStep {
  if (failures >= Math.max(queueLength * TRIES, FEWEST_FAILURES)) return { kind: 'give-up' };
  const afterMs = PAUSES_MS[(failures - 1) % TRIES];
  return afterMs === undefined ? { kind: 'next-track' } : { kind: 'try-again', afterMs };
}
