let waiting: (() => void)[] = [];

/**
 * Android lets an app in the background play on only as long as it shows one of its players as playing, and shows the
 * next one a moment after that has begun. So the last one stays until then.
 */
export const farewells = {
  putOff(farewell: () => void): void {
    waiting.push(farewell);
  },
  say(): void {
    const due = waiting;
    waiting = [];
    for (const farewell of due) farewell();
  },
};
