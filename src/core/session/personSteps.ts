import { within } from '@/core/within';

export interface Leaving {
  /** The server has ended the session, and the same person may be back in a moment. */
  lapsed: boolean;
  /** Their account has been deleted: nobody comes back for what else the device keeps for them. */
  isGone?: boolean;
  /** They were not back: somebody else has come, who may have begun something before signing in. */
  isReplaced?: boolean;
}

/** What has to happen when a person leaves. A step that fails or hangs keeps nobody from leaving. */
export interface PersonSteps {
  /** Runs while the person's token still counts, for a few seconds. */
  before?(userId: string): unknown;
  /**
   * Their token is gone, and nobody else is here yet. After a lapsed session it runs again when somebody else comes in
   * their place, also after a new start of the app.
   */
  after?(userId: string, how: Leaving): unknown;
}

const registered = new Set<PersonSteps>();

/** For everything that remembers something of the person who is signed in. Returns how to take the steps back. */
export function whenPersonLeaves(steps: PersonSteps): () => void {
  registered.add(steps);
  return () => {
    registered.delete(steps);
  };
}

/** Runs one kind of step of everybody at the same time, and waits for them as long as `limitMs` allows. */
export async function runPersonSteps(
  own: PersonSteps,
  run: (steps: PersonSteps) => unknown,
  { limitMs, onError }: { limitMs: number; onError(error: unknown): void },
): Promise<void> {
  const all = [own, ...registered].map((steps) =>
    Promise.resolve()
      .then(() => run(steps))
      .catch(onError),
  );
  await within(limitMs, Promise.all(all));
}
