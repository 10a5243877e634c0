/** Asks for the missing parts of a messaging profile before anything else. */
export function ProfileCompletionBoundary() {
  return null;
}
