const END = 6;

/** The first and last six characters; a text that would not get shorter stays whole. */
export function shortenTechnicalId(text: string): string {
  return text.length > 2 * END + 1 ? `${text.slice(0, END)}…${text.slice(-END)}` : text;
}
