/** A line of text as it was laid out. */
export interface TextLine {
  text: string;
  x: number;
  y: number;
  width: number;
  height: number;
}

/** The character under a point. Beside and between the lines it is the nearest one of the line above. */
export function indexInLines(lines: readonly TextLine[], x: number, y: number): number {
  let index = 0;
  let line = lines[0];
  for (const next of lines.slice(1)) {
    if (!line || next.y > y) break;
    index += line.text.length;
    line = next;
  }
  if (!line) return 0;
  const share = line.width > 0 ? Math.min(1, Math.max(0, (x - line.x) / line.width)) : 0;
  return index + Math.min(Math.floor(share * line.text.length), Math.max(0, line.text.length - 1));
}
