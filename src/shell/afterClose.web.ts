/** The browser's history needs a moment for each step. Otherwise it would lose the page before the closed one. */
export const afterClose = (open: () => void) => setTimeout(open);
