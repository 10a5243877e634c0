import type { ResearchJob } from '@/core/contract/records/research';
import { ListRow } from '@/ui/ListRow';
import { Pressable44, Text } from '@/ui/primitives';
import { openResearchJob } from './openResearchJob';
import { copyOf, EXECUTION_COPY, titleOf } from './statusCopy';

export function ResearchRow({ job }: { job: ResearchJob }) {
  const status = copyOf(EXECUTION_COPY, job.status);
  return (
    <Pressable44 accessibilityLabel={`研究，${titleOf(job)}，${status}`} onPress={() => openResearchJob(job)}>
      <ListRow>
        <Text role="headline" numberOfLines={1}>
          {titleOf(job)}
        </Text>
        <Text role="micro" tone="tertiary">
          {status}
        </Text>
      </ListRow>
    </Pressable44>
  );
}
