/**
 * Stands in a page over which a sheet is open. A phone's own navigator keeps screen readers and keyboards out
 * of it.
 */
export const PageUnderSheet = () => null;
