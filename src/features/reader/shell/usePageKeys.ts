/** A phone has no keys for pages. */
export function usePageKeys(_turn: (step: 1 | -1) => void, _enabled: boolean): void {}
