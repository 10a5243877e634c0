import type { ReaderPage, ReaderPageItem } from '../page';

// Pages are first created from estimated lines, and corrected when the device has measured the real ones. Otherwise a
// page could end in the middle of a line.

export interface MeasuredLines {
  /** From the place where a line starts to the place where it ends. */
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
  // If the text continues on the next page, its last line may be longer than measured, so it is left out.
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

/** The place of the first line on a page that was not measured yet; null when there is none. */
export function firstUnmeasuredLine({ items }: ReaderPage, { ends }: MeasuredLines): number | null {
  for (const { lines } of items) {
    const missing = lines.find((place) => !ends.has(place));
    if (missing !== undefined) return missing;
  }
  return null;
}
