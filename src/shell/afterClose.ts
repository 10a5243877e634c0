/** For what opens in the place of a page that has just closed. */
export const afterClose = (open: () => void) => open();
