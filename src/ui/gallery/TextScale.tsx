/** On a phone the text size is set in the system's settings. */
export const TextScale = () => null;
