/** A browser makes room for its keyboard by itself. */
export const watchKeyboardTop = (_onChange: (top: number | null) => void) => () => {};
