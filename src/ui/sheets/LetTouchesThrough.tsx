/** For a window that is closing. On phones, only the system decides when the page below gets touches again. */
export const LetTouchesThrough = () => null;
