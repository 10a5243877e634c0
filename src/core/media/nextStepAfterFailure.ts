/** The pauses before each retry of a track. */
const PAUSES_MS = [0, 1_000, 2_000, 4_000];
const ATTEMPTS = PAUSES_MS.length + 1;
/** The tracks of a short queue are tried more than once. */
const MIN_FAILURES = 3 * ATTEMPTS;

export type FailureStep = { kind: 'retry'; afterMs: number } | { kind: 'next-track' } | { kind: 'give-up' };

/** What to do after this number of failures in a row, without a second of sound between them. */
export function nextStepAfterFailure(failures: number, queueLength: number): FailureStep {
  if (failures >= Math.max(queueLength * ATTEMPTS, MIN_FAILURES)) return { kind: 'give-up' };
  const afterMs = PAUSES_MS[(failures - 1) % ATTEMPTS];
  return afterMs === undefined ? { kind: 'next-track' } : { kind: 'retry', afterMs };
}
