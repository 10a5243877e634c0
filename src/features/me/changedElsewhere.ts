/** For records that the user may change on another device: they are refetched regularly while displayed. */
export const CHANGED_ELSEWHERE = { refetchInterval: 50_000 };
