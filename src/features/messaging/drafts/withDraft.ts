/**
 * What stands in the composer once a draft has come. Whatever somebody has written themselves stays; an `earlier` draft
 * that nobody has touched gives way.
 */
export function withDraft(written: string, earlier: string, draft: string): string {
  const hasEarlier = earlier !== '' && written.endsWith(earlier);
  const own = (hasEarlier ? written.slice(0, -earlier.length) : written).trimEnd();
  return own ? `${own}\n${draft}` : draft;
}
