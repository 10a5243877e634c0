/** How many bytes `rejectHtmlResponse` needs. */
export const HTML_CHECK_BYTES = 64;

/**
 * A WiFi network that requires a sign-in sends its own page instead of every file. Throws, so that the page is not
 * stored as the file.
 */
export function rejectHtmlResponse(beginning: Uint8Array): void {
  if (/^\W*<(!doctype\s+)?html/i.test(String.fromCharCode(...beginning))) {
    throw new Error('a page in place of the file');
  }
}
