/** Returns the text on a badge, or null for no badge. */
export function formatBadge(count: number, cap = 99): string | null {
  if (count <= 0) return null;
  return count > cap ? `${cap}+` : String(count);
}
