/**
 * The notes of a list that are missing in its newer copy and must have been deleted. A newer copy is as long as the
 * older one, so new notes at its top push others out at its end: those are still there. A note never moves down a list:
 * one that could would count as deleted.
 */
export function findDeletedNotes(
  before: readonly string[],
  now: readonly string[],
  isWhole: boolean,
): string[] {
  const present = new Set(now);
  const lastPresent = isWhole ? before.length : before.findLastIndex((id) => present.has(id));
  return before.slice(0, lastPresent).filter((id) => !present.has(id));
}
