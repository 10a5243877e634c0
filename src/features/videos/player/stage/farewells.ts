/** By then the phone shows the player that has followed. */
const SHOWN_AFTER_MS = 1_000;

let waiting: { farewell: () => void; since: number }[] = [];

function sayUntil(latest: number) {
  const due = waiting.filter(({ since }) => since <= latest);
  waiting = waiting.filter(({ since }) => since > latest);
  for (const { farewell } of due) farewell();
}

/**
 * Android lets an app in the background play on only as long as it shows one of its players as playing, and shows the
 * next one a moment after that has begun. So the last one stays until then.
 */
export const farewells = {
  putOff(farewell: () => void): void {
    waiting.push({ farewell, since: Date.now() });
  },
  /** Called with each sign of life of the player that is wanted now. */
  sayDue: (): void => sayUntil(Date.now() - SHOWN_AFTER_MS),
  /** The app is back. */
  sayAll: (): void => sayUntil(Number.POSITIVE_INFINITY),
};
