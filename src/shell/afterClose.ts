/** Opens a page after another one has closed. */
export const afterClose = (open: () => void) => open();
