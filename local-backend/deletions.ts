/*
 * Keeps account deletion requests in memory and carries them out by the time that the caller
 * passes in. create stores a pending request that falls due after the grace period. processDue
 * moves due requests to processing and then to completed, which is when the account is deleted and
 * its sessions are closed. The functions hand out the stored objects themselves, so a later
 * processDue also changes what a caller already holds.
 */
import { randomUUID } from 'node:crypto';
import {
  ACCOUNT_DELETION_GRACE_DAYS,
  ACCOUNT_DELETION_PUBLIC_STATUS_URL_PATTERN,
  ACCOUNT_DELETION_RETAINED_RECORD_CATEGORIES,
} from '@/core/contract/account';
import type { AccountDeletionRequest } from '@/core/contract/records/account';
import type { Accounts } from './accounts';
import type { Sessions } from './sessions';

const DAY_MS = 24 * 60 * 60 * 1000;
/** Duration of the deletion itself, after the grace period. */
const PROCESSING_MS = 60 * 60 * 1000;

const iso = (time: number) => new Date(time).toISOString();
const isActive = ({ status }: AccountDeletionRequest) => status === 'pending' || status === 'processing';

/** Requests to delete an account. They can still be read after the account was deleted. */
export function createDeletions(accounts: Accounts, sessions: Sessions) {
  const requests: { accountId: string; request: AccountDeletionRequest }[] = [];

  const findActive = (accountId: string): AccountDeletionRequest | null =>
    requests.find((each) => each.accountId === accountId && isActive(each.request))?.request ?? null;

  return {
    findActive,
    find: (requestId: string) => requests.find(({ request }) => request.requestId === requestId)?.request,

    create(accountId: string, now: number): AccountDeletionRequest {
      const requestId = randomUUID();
      const end = iso(now + ACCOUNT_DELETION_GRACE_DAYS * DAY_MS);
      const request: AccountDeletionRequest = {
        requestId,
        status: 'pending',
        requestedAt: iso(now),
        scheduledPurgeAt: end,
        cancellableUntil: end,
        processingStartedAt: null,
        completedAt: null,
        cancelledAt: null,
        retainedRecordCategories: [...ACCOUNT_DELETION_RETAINED_RECORD_CATEGORIES],
        publicStatusUrl: ACCOUNT_DELETION_PUBLIC_STATUS_URL_PATTERN.replace('{requestId}', requestId),
      };
      requests.push({ accountId, request });
      return request;
    },

    /** Updates the status of all requests, and deletes the accounts that are due. */
    processDue(now: number): void {
      for (const { accountId, request } of requests) {
        const end = Date.parse(request.scheduledPurgeAt);
        // A completed request is no longer active, so its account is not deleted a second time.
        if (!isActive(request) || now < end) continue;
        request.status = 'processing';
        // The times come from the schedule, not from the call. If processDue runs a day late,
        // completedAt is still one hour after scheduledPurgeAt.
        request.processingStartedAt = request.scheduledPurgeAt;
        // Within the first hour the request stays in processing. A call after that hour passes
        // through both states at once.
        if (now < end + PROCESSING_MS) continue;
        request.status = 'completed';
        request.completedAt = iso(end + PROCESSING_MS);
        accounts.delete(accountId);
        sessions.closeAllOf(accountId);
      }
    },
  };
}
