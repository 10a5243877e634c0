import qrcode from 'qrcode-generator';

/** The width of the empty border, in squares. Scanners need it to find the code. */
const QUIET_ZONE = 4;

/** Returns the dark squares of a text's QR code as an SVG path, and the code's width in squares. */
export function qrPath(text: string): { size: number; path: string } {
  const code = qrcode(0, 'M');
  code.addData(text);
  code.make();
  const count = code.getModuleCount();
  const squares = Array.from({ length: count * count }, (_, index) => [
    Math.floor(index / count),
    index % count,
  ]);
  const path = squares
    .filter(([row = 0, column = 0]) => code.isDark(row, column))
    .map(([row = 0, column = 0]) => `M${column + QUIET_ZONE} ${row + QUIET_ZONE}h1v1h-1z`)
    .join('');
  return { size: count + 2 * QUIET_ZONE, path };
}
