let scale: number | undefined;

/** Browsers have no font scale, but the user's text size changes the font size of the root element. */
export function useFontScale(): number {
  scale ??= Number.parseFloat(getComputedStyle(document.documentElement).fontSize) / 16 || 1;
  return scale;
}
