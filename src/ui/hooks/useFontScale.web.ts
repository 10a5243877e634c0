let scale: number | undefined;

/** A browser has no font scale, but its user sets the size of the page's root text. */
export function useFontScale(): number {
  scale ??= Number.parseFloat(getComputedStyle(document.documentElement).fontSize) / 16 || 1;
  return scale;
}
