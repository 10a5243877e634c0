// The server counts Unicode code points and UTF-8 bytes. The length of a JavaScript string is neither.

const SURROGATE_PAIRS = /[\uD800-\uDBFF][\uDC00-\uDFFF]/g;

export const unicodeScalarLength = (text: string): number =>
  text.length - (text.match(SURROGATE_PAIRS)?.length ?? 0);

export const utf8ByteLength = (text: string): number => new TextEncoder().encode(text).length;

/** Returns the string index that is `count` code points after `index`. */
export function skipScalars(text: string, index: number, count: number): number {
  let end = index;
  for (let left = count; left > 0; left--) end += (text.codePointAt(end) ?? 0) > 0xffff ? 2 : 1;
  return end;
}
