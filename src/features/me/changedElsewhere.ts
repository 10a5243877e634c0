/** How often a record is refetched that the user may change on another device. */
export const CHANGED_ELSEWHERE_MS = 50_000;
