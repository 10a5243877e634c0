/*
 * Serves the research jobs of an account: starting, listing, renaming, pinning, cancelling and
 * deleting them, and following their progress. Handlers for a single job go through `findJob`,
 * which checks the owner. Starting and cancelling return at once while the work goes on in the
 * background, and clients learn of changes through the job's event feed.
 */
import { defineArea } from '../../../area';
import { balanceOf } from '../../../credits';
import type { OperationRequest } from '../../../operation';
import { pageAfter } from '../../../pageAfter';
import { HttpProblem, invalid, notFound } from '../../../problems';
import { requiredText } from '../../../requiredText';
import { BUDGET, cancelJob, change, hasEnded, jobs, type StoredJob, startJob } from './jobs';
import { reportOn } from './samples';

const PAGE_SIZE = 10;
const MAX_TITLE = 100;
const MAX_QUERY = 2000;

type AboutJob = Pick<OperationRequest<'getResearchJob'>, 'param' | 'account' | 'state'>;

function findJob({ param, account, state }: AboutJob): StoredJob {
  const job = jobs(state).get(param('researchJobId'));
  // Compares the account object itself, not its ID, so a job must hold the same object that
  // requests carry. A missing job fails here too.
  if (job?.owner !== account) throw notFound('research job');
  return job;
}

export const researchArea = defineArea({
  state: jobs,
  handlers: {
    listResearchJobs({ query, account, state }) {
      // Pinned jobs first, then the most recently created. Progress and edits don't change a job's
      // place, because `createdAt` is fixed.
      const own = [...jobs(state).values()]
        .filter(({ owner }) => owner === account)
        .sort((a, b) => Number(b.record.isPinned) - Number(a.record.isPinned) || b.createdAt - a.createdAt)
        .map(({ record }) => record);
      const cursor = query.get('cursor');
      const { page, nextCursor } = pageAfter(own, ({ id }) => id, { cursor, length: PAGE_SIZE });
      return { items: page, nextCursor };
    },

    getResearchJob: (request) => findJob(request).record,

    getResearchReport(request) {
      const { record } = findJob(request);
      if (!record.reportAvailable) throw new HttpProblem(409, 'RESEARCH_REPORT_NOT_READY');
      return reportOn(record);
    },

    createResearchJob({ body, headers, account, state }) {
      if (!headers.get('idempotency-key')) throw invalid({ 'Idempotency-Key': 'is missing' });
      const query = requiredText(body.query, 'query', MAX_QUERY);
      const balance = balanceOf(account.credits);
      if (balance <= 0) throw new HttpProblem(402, 'INSUFFICIENT_CREDITS');
      // Reserves the full budget or whatever is left: a balance of 500 freezes 300, one of 120
      // freezes 120.
      return { job: startJob(state, account, query, Math.min(BUDGET, balance)).record };
    },

    cancelResearchJob(request) {
      const job = findJob(request);
      if (hasEnded(job)) throw new HttpProblem(409, 'RESEARCH_JOB_NOT_CANCELLABLE');
      // A second request while the job is being cancelled does nothing; calling `cancelJob` twice
      // would settle and refund the credits twice. The promise isn't awaited, so the answer
      // doesn't wait for the settlement.
      if (job.record.status !== 'cancelling') void cancelJob(request.state, job);
    },

    updateResearchJob(request) {
      const { body, state } = request;
      const job = findJob(request);
      // A body with `isPinned` changes only the pin, and a title sent along is ignored.
      if ('isPinned' in body) return change(job, state, { isPinned: body.isPinned === true });
      change(job, state, { title: requiredText(body.title, 'title', MAX_TITLE) });
    },

    deleteResearchJob(request) {
      const job = findJob(request);
      // A job that has ended but is still being settled may be deleted: `endJob` holds the job
      // itself, so the refund still arrives.
      if (!hasEnded(job)) throw new HttpProblem(409, 'RESEARCH_CALL_CONFLICT', 'the job still runs');
      jobs(request.state).delete(job.record.id);
    },

    streamResearchJobEvents: (request) => findJob(request).feed.listen(request),
  },
});
