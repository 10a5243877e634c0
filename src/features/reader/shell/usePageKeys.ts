/** Phones have no keys for turning pages. */
export function usePageKeys(_turn: (step: 1 | -1) => void, _enabled: boolean): void {}
