/**
 * Returns the notes that were deleted between two versions of a list. The newer version may be cut off at the same
 * length, so new notes at the top push others out at the end: those still exist. Assumes that notes never move down in
 * the list.
 */
export function findDeletedNotes(
  before: readonly string[],
  current: readonly string[],
  isWhole: boolean,
): string[] {
  const present = new Set(current);
  const lastPresent = isWhole ? before.length : before.findLastIndex((id) => present.has(id));
  return before.slice(0, lastPresent).filter((id) => !present.has(id));
}
