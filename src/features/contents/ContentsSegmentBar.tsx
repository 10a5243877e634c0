import { SegmentBar } from '@/ui/SegmentBar';
import { spacing } from '@/ui/theme';
import { CONTENTS_SEGMENTS, type ContentsSegmentKey, goToSegment } from './segments';

const SHOWN = CONTENTS_SEGMENTS.flatMap(({ key, label }) => (label === null ? [] : [{ value: key, label }]));

export function ContentsSegmentBar({ active }: { active: ContentsSegmentKey }) {
  return (
    <SegmentBar
      options={SHOWN}
      value={active}
      onChange={(chosen) => {
        const segment = CONTENTS_SEGMENTS.find(({ key }) => key === chosen);
        if (segment && chosen !== active) goToSegment(segment);
      }}
      style={{ marginHorizontal: spacing.pageMargin }}
    />
  );
}
