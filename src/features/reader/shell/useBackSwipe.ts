/** Only iOS has a back swipe that the app can disable. */
export function useBackSwipe(_enabled: boolean): void {}
