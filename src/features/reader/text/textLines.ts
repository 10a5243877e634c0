import { readerTextWidth } from '../engine/pagination/readerLineEnd';

export interface TextLine {
  text: string;
  x: number;
  y: number;
  width: number;
  height: number;
}

/** The position of an end of a selection: beside a character, and in the middle of its line. */
export interface TextPoint {
  x: number;
  y: number;
}

/** The index of the character at a point. Beside a line, or below it, its nearest character counts. */
export function indexInLines(lines: readonly TextLine[], x: number, y: number): number {
  let index = 0;
  let line = lines[0];
  for (const next of lines.slice(1)) {
    if (!line || next.y > y) break;
    index += line.text.length;
    line = next;
  }
  if (!line) return 0;
  const { text, width } = line;
  const reached = width > 0 ? ((x - line.x) / width) * readerTextWidth(text) : 0;
  let at = 0;
  while (at < text.length - 1 && readerTextWidth(text.slice(0, at + 1)) <= reached) at += 1;
  return index + at;
}

/**
 * The point where a selection starts or ends. At a line break, the start is on the lower line and the end on the upper
 * one.
 */
export function pointInLines(
  lines: readonly TextLine[],
  index: number,
  edge: 'start' | 'end',
): TextPoint | null {
  let from = 0;
  for (const { text, x, y, width, height } of lines) {
    const at = index - from;
    if (at < text.length || (at === text.length && edge === 'end')) {
      const share = readerTextWidth(text.slice(0, at)) / (readerTextWidth(text) || 1);
      return { x: x + share * width, y: y + height / 2 };
    }
    from += text.length;
  }
  return null;
}
