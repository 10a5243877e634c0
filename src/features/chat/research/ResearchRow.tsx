import type { ResearchJob } from '@/core/contract/records/research';
import { Pressable44, Surface, Text } from '@/ui/primitives';
import { spacing } from '@/ui/theme';
import { openResearchJob } from './openResearchJob';
import { copyOf, EXECUTION_COPY, titleOf } from './statusCopy';

export function ResearchRow({ job }: { job: ResearchJob }) {
  const status = copyOf(EXECUTION_COPY, job.status);
  return (
    <Pressable44 accessibilityLabel={`研究，${titleOf(job)}，${status}`} onPress={() => openResearchJob(job)}>
      <Surface
        hairline="bottom"
        style={{ gap: spacing[1], paddingHorizontal: spacing.pageMargin, paddingVertical: spacing[3] }}
      >
        <Text role="headline" numberOfLines={1}>
          {titleOf(job)}
        </Text>
        <Text role="micro" tone="tertiary">
          {status}
        </Text>
      </Surface>
    </Pressable44>
  );
}
