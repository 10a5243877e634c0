import type { RESEARCH_JOB_STATUSES } from '@/core/contract/ai';
import type { ResearchJob } from '@/core/contract/records/research';

type ResearchJobStatus = (typeof RESEARCH_JOB_STATUSES)[number];

export const EXECUTION_COPY: Record<ResearchJobStatus, string> = {
  queued: '排队中',
  running: '进行中',
  cancelling: '取消中',
  succeeded: '已完成',
  failed: '失败',
  cancelled: '已取消',
  budget_exceeded: '超出预算',
};

export const PHASE_COPY = {
  queued: '排队',
  planning: '规划',
  researching: '检索',
  synthesizing: '综合',
  finalizing: '收尾',
};

export const SETTLEMENT_COPY = {
  reserved: '已预冻结',
  settling: '结算中',
  reconciliation_required: '待对账',
  settled: '已结算',
};

/** A value that this version of the app does not know is shown as the server sent it. */
export const copyOf = (table: Record<string, string>, key: string): string =>
  (Object.hasOwn(table, key) && table[key]) || key;

export const titleOf = ({ title, query }: Pick<ResearchJob, 'title' | 'query'>): string => title || query;

const ENDINGS: string[] = [
  'succeeded',
  'failed',
  'cancelled',
  'budget_exceeded',
] satisfies ResearchJobStatus[];

export const hasEnded = ({ status }: Pick<ResearchJob, 'status'>): boolean => ENDINGS.includes(status);

/** Whether the job has ended and its credits are settled, so that nothing changes any more. */
export const isSettled = (job: Pick<ResearchJob, 'status' | 'settlementStatus'>): boolean =>
  hasEnded(job) && job.settlementStatus === 'settled';
