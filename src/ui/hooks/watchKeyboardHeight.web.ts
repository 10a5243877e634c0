/** A browser makes room for its keyboard by itself. */
export const watchKeyboardHeight = (_onChange: (height: number | null) => void) => () => {};
