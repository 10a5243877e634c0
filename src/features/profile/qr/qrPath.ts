import qrcode from 'qrcode-generator';

/** A phone needs that many empty squares around a code to find it. */
const QUIET_ZONE = 4;

/** The dark squares of a text's QR code, as the path of a drawing that is `size` squares wide. */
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
