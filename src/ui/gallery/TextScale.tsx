/** On phones, the text size is changed in the system's settings. */
export const TextScale = () => null;
