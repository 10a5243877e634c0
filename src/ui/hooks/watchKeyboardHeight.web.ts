/** A browser makes room for its keyboard itself. */
export const watchKeyboardHeight = (_onChange: (height: number | null) => void) => () => {};
