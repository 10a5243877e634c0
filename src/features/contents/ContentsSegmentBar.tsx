/** The contents tab's segments, the shown one marked. */
export function ContentsSegmentBar(_props: {
  active: 'archive' | 'wiki' | 'ebooks' | 'scriptures' | 'notes';
}) {
  return null;
}
