/*
 * Creates, shows and cancels requests to delete an account. Each way of creating one proves the
 * user's identity first, by password or by a linked Apple or Google identity, and then joins the
 * others in createRequest. The remaining handlers look the request up in state.deletions and
 * answer "not found" if there is none.
 */
import { defineArea } from '../area';
import type { OperationRequest } from '../operation';
import { HttpProblem, invalid, notFound } from '../problems';
import { requireLinkedIdentity } from './identities';

/** The caller has just checked the user's identity again. */
function createRequest({ account, body, state, now }: OperationRequest) {
  // Compared with true itself, so a missing value or the string "true" is refused.
  if (body.acknowledgeSubscriptionNotice !== true) throw invalid({ acknowledgeSubscriptionNotice: 'needed' });
  return state.deletions.create(account.id, now);
}

export const deletionArea = defineArea({
  handlers: {
    createAccountDeletionRequest(request) {
      const { account, body, state, now } = request;
      if (!state.passwords.isCorrect(account.email, account.passwordHash, body.password, now)) {
        throw new HttpProblem(403, 'REAUTHENTICATION_REQUIRED', 'wrong password');
      }
      return createRequest(request);
    },
    createAppleAccountDeletionRequest(request) {
      requireLinkedIdentity(request.account, 'apple', request.body);
      return createRequest(request);
    },
    createGoogleAccountDeletionRequest(request) {
      requireLinkedIdentity(request.account, 'google', request.body);
      return createRequest(request);
    },

    getCurrentAccountDeletionRequest({ account, state }) {
      const request = state.deletions.findActive(account.id);
      if (!request) throw notFound('deletion request');
      return request;
    },
    cancelAccountDeletionRequest({ account, state, now }) {
      const request = state.deletions.findActive(account.id);
      if (!request) throw notFound('deletion request');
      // Processing can no longer be stopped, so the request keeps its status and the client gets a
      // 409.
      if (request.status === 'processing') throw new HttpProblem(409, 'ACCOUNT_DELETION_IN_PROGRESS');
      request.status = 'cancelled';
      request.cancelledAt = new Date(now).toISOString();
      return request;
    },

    getPublicAccountDeletionStatus({ param, state }) {
      const request = state.deletions.find(param('requestId'));
      if (!request) throw notFound('deletion request');
      // This lookup needs just the request ID and no account, so the fields are picked by name.
      // Others, such as cancelledAt, stay out of the answer.
      const { requestId, status, requestedAt, scheduledPurgeAt, completedAt, publicStatusUrl } = request;
      return { requestId, status, requestedAt, scheduledPurgeAt, completedAt, publicStatusUrl };
    },
  },
});
