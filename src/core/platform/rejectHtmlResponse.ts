/** How much of a file has to be known for it. */
export const BEGINNING = 64;

/** A WiFi that asks for a sign-in sends its page in place of every file, which would be kept as one. */
export function rejectHtmlResponse(beginning: Uint8Array): void {
  if (/^\W*<(!doctype\s+)?html/i.test(String.fromCharCode(...beginning))) {
    throw new Error('a page in place of the file');
  }
}
