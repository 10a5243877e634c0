// The server counts characters of Unicode and bytes of UTF-8; a string's own length is neither.

const SURROGATE_PAIRS = /[\uD800-\uDBFF][\uDC00-\uDFFF]/g;

export const unicodeScalarLength = (text: string): number =>
  text.length - (text.match(SURROGATE_PAIRS)?.length ?? 0);

export const utf8ByteLength = (text: string): number => new TextEncoder().encode(text).length;

/** The index in the string that lies `count` characters of Unicode behind another one. */
export function skipScalars(text: string, index: number, count: number): number {
  let end = index;
  for (let left = count; left > 0; left--) end += (text.codePointAt(end) ?? 0) > 0xffff ? 2 : 1;
  return end;
}
