const clamp = (value: number, max: number) => Math.min(max, Math.max(0, value));

/** The position of a page in the text, from 0 for the first page to 1 for the last. */
export function pageRatio(index: number, count: number): number {
  return count <= 1 ? 0 : Math.round((clamp(index, count - 1) / (count - 1)) * 10_000) / 10_000;
}

export const pageForRatio = (ratio: number, count: number): number =>
  count <= 1 ? 0 : Math.round(clamp(ratio, 1) * (count - 1));
