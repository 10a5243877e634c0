/**
 * Adds a draft to the text in the composer. The user's own text stays. An `earlier` draft is replaced if the user has
 * not changed it.
 */
export function withDraft(written: string, earlier: string, draft: string): string {
  const hasEarlier = earlier !== '' && written.endsWith(earlier);
  const own = (hasEarlier ? written.slice(0, -earlier.length) : written).trimEnd();
  return own ? `${own}\n${draft}` : draft;
}
