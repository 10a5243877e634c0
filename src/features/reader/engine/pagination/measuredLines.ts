import type { ReaderPage, ReaderPageItem } from '../page';

// Pages are first created from estimated lines, and corrected when the device has measured the real ones. Otherwise a
// page could end in the middle of a line.

export interface MeasuredLines {
  /** The keys are the indexes in the whole text at which lines start, and the values are those at which they end. */
  ends: ReadonlyMap<number, number>;
  /** The end of the lines that were added last. Pages that start after it do not change. */
  changedUntil: number;
}

export const NO_LINES: MeasuredLines = { ends: new Map(), changedUntil: 0 };

/**
 * Adds the measured lines of an item. `lineStarts` are counted from its start, and `length` is the length of its text.
 */
export function addMeasuredLines(
  measured: MeasuredLines,
  { start, ends }: Pick<ReaderPageItem, 'start' | 'ends'>,
  lineStarts: readonly number[],
  length: number,
): MeasuredLines {
  // If the text continues on the next page, its last line may be longer than measured. Do not add that line.
  const bounds = ends ? [...lineStarts, length] : lineStarts;
  const found = bounds.slice(1).flatMap((end, index) => {
    const place = start + (bounds[index] ?? 0);
    return measured.ends.has(place) ? [] : [[place, start + end] as const];
  });
  const changedUntil = found.at(-1)?.[1];
  return changedUntil === undefined
    ? measured
    : { ends: new Map([...measured.ends, ...found]), changedUntil };
}

/** Where the first unmeasured line of a page starts; null when all its lines are measured. */
export function firstUnmeasuredLine({ items }: ReaderPage, { ends }: MeasuredLines): number | null {
  for (const { lines } of items) {
    const missing = lines.find((place) => !ends.has(place));
    if (missing !== undefined) return missing;
  }
  return null;
}
