/** Long work that can be interrupted after each step. */
export type Work<Result> = Generator<unknown, Result>;

/** How long one part may take, in milliseconds. A press in the meantime has to wait for it. */
const PART_MS = 8;

/** Runs at most this many steps. Returns null if more are needed for the result. */
export function runSteps<Result>(work: Work<Result>, steps: number): { result: Result } | null {
  for (let left = steps; left > 0; left -= 1) {
    const step = work.next();
    if (step.done) return { result: step.value };
  }
  return null;
}

export function runAtOnce<Result>(work: Work<Result>): Result {
  let step = work.next();
  while (!step.done) step = work.next();
  return step.value;
}

/** Runs the work in parts, with time for presses between them. Returns a function that cancels it. */
export function runInParts<Result>(work: Work<Result>, onDone: (result: Result) => void): () => void {
  let timer = setTimeout(runPart);
  function runPart() {
    const end = performance.now() + PART_MS;
    while (performance.now() < end) {
      const step = work.next();
      if (step.done) {
        onDone(step.value);
        return;
      }
    }
    timer = setTimeout(runPart);
  }
  return () => clearTimeout(timer);
}
