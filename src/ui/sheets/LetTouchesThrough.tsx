/** Does nothing on phones: there, only the system decides when the page below gets touches again. */
export const LetTouchesThrough = () => null;
