/*
 * Plays research jobs on timers and settles their credits. `startJob` charges the whole reserved
 * amount at once, `run` then steps through the phases, and `endJob` bills the phases reached and
 * grants back the rest. `run` and `cancelJob` work side by side and coordinate only through
 * `record.status`, so whichever ends the job must set it before waiting. Once a job is under way,
 * updates go through `change`, which also tells the listeners.
 */
import { randomUUID } from 'node:crypto';
import type { ResearchJob } from '@/core/contract/records/research';
import { type Account, findSampleUser } from '../../../accounts';
import { defineState } from '../../../area';
import { charge, grant } from '../../../credits';
import { createEventFeed, type EventFeed } from '../../../eventFeed';
import type { State } from '../../../state';
import { SAMPLE_JOBS } from './samples';

/**
 * The most credits a job may reserve.
 */
export const BUDGET = 300;

export interface StoredJob {
  owner: Account;
  createdAt: number;
  record: ResearchJob;
  feed: EventFeed;
}

/** A word in the question decides how the job ends. */
const ENDINGS = {
  出错: {
    status: 'failed',
    failureCode: 'RESEARCH_SOURCES_UNAVAILABLE',
    failureMessage: '能找到的资料太少，写不成一份可靠的报告。未用完的积分会返还。',
  },
  超支: {
    status: 'budget_exceeded',
    failureCode: 'RESEARCH_BUDGET_EXCEEDED',
    failureMessage: '问题太大，预算在写完之前就用完了。把它拆成几个小问题再试。',
  },
} satisfies Record<string, Partial<ResearchJob>>;

/**
 * The order counts, as a job is billed for all phases up to the one it reached. A complete run
 * costs 12 + 96 + 60 + 8 = 176 credits.
 */
const PHASES = [
  { phase: 'planning', ms: 1000, cost: 12 },
  { phase: 'researching', ms: 2500, cost: 96 },
  { phase: 'synthesizing', ms: 1500, cost: 60 },
  { phase: 'finalizing', ms: 1000, cost: 8 },
] as const;
const QUEUE_MS = 800;
const CANCEL_MS = 1500;
const SETTLE_MS = 2500;
/** This many sources are reported at the same moment. */
const SOURCES_AT_ONCE = 12;

/**
 * `unref` keeps a waiting timer from holding the Node process open.
 */
const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms).unref());

export const jobs = defineState((state) => {
  const all = new Map<string, StoredJob>();
  const lin = findSampleUser(state.accounts, 'lin');
  for (const { daysAgo, billed = null, ...sample } of SAMPLE_JOBS) {
    const createdAt = state.now() - daysAgo * 24 * 60 * 60 * 1000;
    const job = createJob(lin, sample.query, createdAt);
    const { status = 'succeeded', settlementStatus = 'settled' } = sample;
    // `createJob` starts a job as queued, and this turns it into a finished one. A sample may
    // replace the phase, but report and budget are derived: 176 billed gives 124 refunded, and
    // nothing billed leaves both null.
    Object.assign(job.record, {
      phase: 'finalizing',
      ...sample,
      status,
      settlementStatus,
      reportAvailable: status === 'succeeded',
      budget: {
        frozenCredits: BUDGET,
        billedCredits: billed,
        refundedCredits: billed === null ? null : BUDGET - billed,
      },
    });
    all.set(job.record.id, job);
  }
  return all;
});

function createJob(owner: Account, query: string, now: number): StoredJob {
  return {
    owner,
    createdAt: now,
    feed: createEventFeed(),
    record: {
      id: randomUUID(),
      title: '',
      query,
      status: 'queued',
      phase: 'queued',
      attempt: 1,
      isPinned: false,
      settlementStatus: 'reserved',
      budget: { frozenCredits: BUDGET, billedCredits: null, refundedCredits: null },
      failureCode: null,
      failureMessage: null,
      reportAvailable: false,
      updatedAt: new Date(now).toISOString(),
    },
  };
}

/**
 * Any status outside these three counts as ended, even while credits are still being settled.
 */
export const hasEnded = ({ record }: StoredJob): boolean =>
  !['queued', 'running', 'cancelling'].includes(record.status);

/** Notifies every client that follows the job. */
export function change({ record, feed }: StoredJob, state: State, to: Partial<ResearchJob>): void {
  // The record is changed before the event goes out, so a client that fetches it in response sees
  // the new state. The event itself carries only status and phase.
  Object.assign(record, to, { updatedAt: new Date(state.now()).toISOString() });
  feed.publish('job.updated', { status: record.status, phase: record.phase });
}

/**
 * A new job has an empty title, so the question stands in for it.
 */
const shortOf = ({ title, query }: ResearchJob) => (title || query).slice(0, 30);

/**
 * The caller must make sure that the balance covers `frozenCredits`.
 */
export function startJob(state: State, owner: Account, query: string, frozenCredits: number): StoredJob {
  const job = createJob(owner, query, state.now());
  job.record.budget.frozenCredits = frozenCredits;
  jobs(state).set(job.record.id, job);
  charge(owner.credits, frozenCredits, { type: 'research', description: `深度研究：${query}` }, state.now());
  // Not awaited: `run` first waits in the queue, so the caller gets the job while it is still
  // queued.
  void run(state, job);
  return job;
}

async function run(state: State, job: StoredJob): Promise<void> {
  const { record, feed } = job;
  // The first word found decides, in the order of `ENDINGS`. Without one the job succeeds.
  const ending = Object.entries(ENDINGS).find(([word]) => record.query.includes(word))?.[1];
  await wait(QUEUE_MS);
  // The status is checked anew before each phase, because a cancellation can come during any of
  // the waits.
  for (const { phase, ms } of PHASES) {
    // If the user has cancelled the job, `cancelJob` ends it.
    if (record.status === 'cancelling' || hasEnded(job)) return;
    // Ends the job before the phase is recorded, so it is billed up to `synthesizing`: 12 + 96 +
    // 60 = 168.
    if (phase === 'finalizing' && ending) return endJob(state, job, ending);
    change(job, state, { status: 'running', phase });
    // The wait is split so that the sources arrive in the middle of the research phase, after 1250
    // ms.
    await wait(ms / 2);
    if (phase === 'researching') {
      for (let count = 1; count <= SOURCES_AT_ONCE; count++) feed.publish('source.found', { count });
    }
    await wait(ms / 2);
  }
  // The loop doesn't check again after the last phase, so a cancellation during `finalizing` is
  // caught here; otherwise the job would be settled twice.
  if (record.status === 'running') await endJob(state, job, { status: 'succeeded', reportAvailable: true });
}

export async function cancelJob(state: State, job: StoredJob): Promise<void> {
  // Set before the wait, so that `run` stops at its next check. If that comes only after the job
  // is cancelled, `hasEnded` stops it instead.
  change(job, state, { status: 'cancelling' });
  await wait(CANCEL_MS);
  await endJob(state, job, { status: 'cancelled' });
}

/** Credits are settled some time after the job has ended. */
async function endJob(state: State, job: StoredJob, outcome: Partial<ResearchJob>): Promise<void> {
  const { record, owner } = job;
  change(job, state, { ...outcome, settlementStatus: 'settling' });
  await wait(SETTLE_MS);
  const { frozenCredits } = record.budget;
  // A job cancelled in the queue is in none of the phases: -1 + 1 gives 0, the cost is 0 and all
  // is refunded. One cancelled while `researching` reached 2 phases, costs 108 and gets 192 of 300
  // back.
  const reached = PHASES.findIndex(({ phase }) => phase === record.phase) + 1;
  const cost = PHASES.slice(0, reached).reduce((sum, phase) => sum + phase.cost, 0);
  // A job that went over budget is billed in full. Otherwise the cost is capped by what was
  // reserved, so the refund can't be negative: with 50 frozen and a cost of 108, 50 are billed.
  const billedCredits = record.status === 'budget_exceeded' ? frozenCredits : Math.min(cost, frozenCredits);
  const refundedCredits = frozenCredits - billedCredits;
  if (refundedCredits > 0) {
    const reason = { type: 'research', description: `深度研究返还：${shortOf(record)}` };
    grant(owner.credits, 'reward', refundedCredits, reason, state.now());
  }
  // Reported as settled only after the refund has been granted, so a client that then reads the
  // balance finds it there.
  change(job, state, {
    settlementStatus: 'settled',
    budget: { frozenCredits, billedCredits, refundedCredits },
  });
}
