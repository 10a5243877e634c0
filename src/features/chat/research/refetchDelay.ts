import type { ResearchJob } from '@/core/contract/records/research';
import { hasEnded } from './statusCopy';

const SOONEST_MS = 10_000;
const LATEST_MS = 5 * 60_000;

/**
 * Returns after how many milliseconds to refetch the list, or false when no job is running. The longer nothing has
 * changed, the longer the delay.
 */
export function refetchDelay(jobs: readonly ResearchJob[], now: number): number | false {
  const running = jobs.filter((job) => !hasEnded(job));
  if (running.length === 0) return false;
  const latest = Math.max(...running.map(({ updatedAt }) => Date.parse(updatedAt ?? '') || 0));
  return Math.min(Math.max(now - latest, SOONEST_MS), LATEST_MS);
}
