import { useStore } from 'zustand';
import type { ResearchJob } from '@/core/contract/records/research';
import type { ChangeStream } from '@/core/streams/createChangeStream';
import { UncertaintyNotice } from '@/ui/form';
import { Text } from '@/ui/primitives';
import { Card } from './Card';
import { copyOf, EXECUTION_COPY, hasEnded, isSettled, PHASE_COPY, SETTLEMENT_COPY } from './statusCopy';

interface ProgressCardsProps {
  job: ResearchJob;
  stream: ChangeStream;
}

/** The progress and the cost of a job, and why it has failed. */
export const ProgressCards = ({ job, stream }: ProgressCardsProps) => (
  <>
    <Card title="执行">
      {/* Without a title, the report below has the question as its heading. Do not show it twice. */}
      {job.title || !job.reportAvailable ? <Text selectable>{job.query}</Text> : null}
      <Text role="caption">
        {`${copyOf(EXECUTION_COPY, job.status)} · 第 ${job.attempt} 次尝试 · ${copyOf(PHASE_COPY, job.phase)}`}
      </Text>
      <ConnectionStatus stream={stream} />
    </Card>
    <Card title="结算">
      <Text role="caption">{copyOf(SETTLEMENT_COPY, job.settlementStatus)}</Text>
      <Text role="micro" tone="tertiary" tabular>
        {budgetLine(job.budget)}
      </Text>
      {hasEnded(job) && !isSettled(job) ? (
        <UncertaintyNotice>任务已结束，账务仍在结算中</UncertaintyNotice>
      ) : null}
    </Card>
    {job.failureCode ? (
      <Card title="未完成" level="surface3.attention">
        <Text role="body">{job.failureMessage || job.failureCode}</Text>
      </Card>
    ) : null}
  </>
);

function budgetLine({ frozenCredits, billedCredits, refundedCredits }: ResearchJob['budget']): string {
  const billed = billedCredits === null ? '' : ` · 已计 ${billedCredits}`;
  const refunded = refundedCredits === null ? '' : ` · 返还 ${refundedCredits}`;
  return `冻结 ${frozenCredits} 积分${billed}${refunded}`;
}

/** A component of its own, because it renders at every event. */
function ConnectionStatus({ stream }: Pick<ProgressCardsProps, 'stream'>) {
  const { status, events, gaps } = useStore(stream.progress);
  return (
    <Text role="micro" tone="tertiary" tabular>
      {`实时连接 ${status} · 事件 ${events} · 断点 ${gaps}`}
    </Text>
  );
}
