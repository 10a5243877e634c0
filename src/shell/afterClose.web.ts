/**
 * Browsers go back in their history with a delay. If the next page opened before that, the page below the closed one
 * would be lost.
 */
export const afterClose = (open: () => void) => setTimeout(open);
