const HEX = /^#([\da-f]{2})([\da-f]{2})([\da-f]{2})$/i;
const OPACITY = 0.35;

/** A colour that text can still be read through. One that is not written in six digits is so already. */
export function readerSelectionHighlightColor(color: string): string {
  const parts = HEX.exec(color)
    ?.slice(1)
    .map((part) => Number.parseInt(part, 16));
  return parts ? `rgba(${parts.join(', ')}, ${OPACITY})` : color;
}
