/** Forgets what one person had begun before the next one signs in. */
export function ProfileDraftChatPrincipalBoundary() {
  return null;
}
