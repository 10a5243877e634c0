const END = 6;

/** Returns the first and last six characters. A text that would not get shorter stays unchanged. */
export function shortenTechnicalId(text: string): string {
  return text.length > 2 * END + 1 ? `${text.slice(0, END)}…${text.slice(-END)}` : text;
}
