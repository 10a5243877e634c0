/** Puts a text into quotation marks. Those inside of it become 『』, as Chinese requires. */
export const inQuotes = (text: string): string =>
  `「${text.replace(/[「」]/g, (mark) => (mark === '「' ? '『' : '』'))}」`;
