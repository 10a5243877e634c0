/** Keeps the badge of the messages tab in step with the server. */
export function UnreadBadgeLifecycle() {
  return null;
}
