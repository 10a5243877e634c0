/** A browser's history takes one step at a time, or the page before the closed one would be lost from it. */
export const afterClose = (open: () => void) => setTimeout(open);
