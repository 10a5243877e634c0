// Deep research: questions on which the server works for several minutes, within a budget of credits.

import {
  cursor,
  flag,
  id,
  listOf,
  name,
  number,
  or,
  orNull,
  type Parsed,
  record,
  text,
  typed,
} from '../parsers';
import type { DomainOperations } from './operationRecords';

const job = record({
  id,
  /** The user's own title. Without one, the question is shown instead. */
  title: or(name, ''),
  query: or(text, ''),
  /** One of RESEARCH_JOB_STATUSES. */
  status: text,
  /** "queued", "planning", "researching", "synthesizing" or "finalizing". */
  phase: or(text, ''),
  attempt: or(number, 1),
  isPinned: or(flag, false),
  /** "reserved", "settling", "reconciliation_required" or "settled". A job can end before its credits are settled. */
  settlementStatus: or(text, ''),
  budget: or(
    record({
      frozenCredits: or(number, 0),
      /** Null until the amounts are known. */
      billedCredits: orNull(number),
      refundedCredits: orNull(number),
    }),
    { frozenCredits: 0, billedCredits: null, refundedCredits: null },
  ),
  /** Why the job did not finish. */
  failureCode: orNull(text),
  failureMessage: orNull(text),
  reportAvailable: or(flag, false),
  updatedAt: orNull(text),
});
export type ResearchJob = Parsed<typeof job>;

const report = record({ title: or(name, ''), markdown: text, sources: or(listOf(typed<unknown>()), []) });
export type ResearchReport = Parsed<typeof report>;

export const researchOperations = {
  listResearchJobs: {
    query: typed<{ cursor?: string }>(),
    response: record({ items: listOf(job), nextCursor: cursor }),
  },
  getResearchJob: { response: job },
  getResearchReport: { response: report },
  createResearchJob: { body: typed<{ query: string }>(), response: record({ job }) },
  cancelResearchJob: {},
  updateResearchJob: { body: typed<{ title: string } | { isPinned: boolean }>() },
  deleteResearchJob: {},
} satisfies DomainOperations;
