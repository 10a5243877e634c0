/** In the order of the tab bar. */
export const TABS = ['videos', 'messages', 'contents', 'zen', 'me'] as const;
export type TabName = (typeof TABS)[number];

/** The back button leads here from the root of every other tab. */
export const ROOT_BACK_TAB: TabName = 'videos';

const isTab = (name: string | null | undefined): name is TabName => TABS.some((tab) => tab === name);

export function tabFromSegments(segments: readonly string[]): TabName | null {
  const group = segments.indexOf('(tabs)');
  const name = group < 0 ? null : segments[group + 1];
  return isTab(name) ? name : null;
}
