/**
 * Somebody's time on this device, from their sign-in until they leave. Whose session the server has ended has not left:
 * their stay goes on when they are back, and ends when somebody else comes in their place.
 */
interface Stay {
  isOver: boolean;
  /** Called once it is. */
  endings: Set<() => void>;
}

let here: Stay | null = null;
let away: Stay | null = null;

// The next three are for the session alone.

export function beginStay(): void {
  here ??= away ?? { isOver: false, endings: new Set() };
  away = null;
}

export function pauseStay(): void {
  away = here ?? away;
  here = null;
}

export function endStay(): void {
  for (const stay of [here, away]) {
    if (!stay) continue;
    stay.isOver = true;
    for (const end of stay.endings) end();
  }
  here = null;
  away = null;
}

/**
 * What somebody waits for. It never comes once they have left, so that nothing that follows it is done in the name of
 * whoever is there then, or told to them. `discard` gets what comes too late.
 */
export function whileHere<Result>(
  work: Promise<Result>,
  discard?: (result: Result) => unknown,
): Promise<Result> {
  const stay = here;
  if (!stay) return work;
  return new Promise((resolve, reject) => {
    work.then(
      (result) => (stay.isOver ? discard?.(result) : resolve(result)),
      (error) => stay.isOver || reject(error),
    );
  });
}

/**
 * For whoever holds a mark that outlives its screen while somebody's work runs: undefined as soon as they
 * leave, so that the next person does not find it held for ever.
 */
export async function untilTheyLeave<Result>(work: Promise<Result>): Promise<Result | undefined> {
  const stay = here;
  if (!stay) return work;
  let end = () => {};
  const ending = new Promise<undefined>((resolve) => {
    end = () => resolve(undefined);
  });
  stay.endings.add(end);
  try {
    return await Promise.race([work, ending]);
  } finally {
    stay.endings.delete(end);
  }
}
