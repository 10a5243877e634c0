const HEX = /^#([\da-f]{3,8})$/i;
const RGB = /^rgba?\(\s*([\d.]+)\s*,\s*([\d.]+)\s*,\s*([\d.]+)\s*(?:,[^)]*)?\)$/i;
const OPACITY = 0.35;

function partsOf(color: string): number[] | null {
  const digits = HEX.exec(color)?.[1] ?? '';
  const pairs = digits.length < 5 ? [...digits].map((digit) => digit + digit) : digits.match(/../g);
  if (digits && digits.length !== 5)
    return (pairs ?? []).slice(0, 3).map((pair) => Number.parseInt(pair, 16));
  return (
    RGB.exec(color)
      ?.slice(1, 4)
      .map((part) => Math.round(Number(part))) ?? null
  );
}

/** Changes the opacity of a colour so that text stays readable through it. Names of colours are returned unchanged. */
export function readerSelectionHighlightColor(color: string): string {
  const parts = partsOf(color.trim());
  return parts ? `rgba(${parts.join(', ')}, ${OPACITY})` : color;
}
