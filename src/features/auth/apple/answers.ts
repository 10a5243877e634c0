import type { AccountDeletionRequest, AccountDeletionStatus } from '@/core/contract/records/account';
import type { AuthTokens } from '@/core/contract/records/auth';
import { isRecord } from '@/core/isRecord';
import { type AppleIdentityState, ReviewedAppleAuthContractError } from './contract';

// Every answer is checked field by field, and only what was checked is handed on.

const isText = (value: unknown): value is string => typeof value === 'string';
const isTextOrNull = (value: unknown): value is string | null => value === null || isText(value);

export function parseTokens(data: unknown, operationId: string): AuthTokens {
  const user = isRecord(data) && data.user;
  if (
    !isRecord(data) ||
    !isRecord(user) ||
    !isText(data.accessToken) ||
    !isText(data.refreshToken) ||
    typeof data.expiresIn !== 'number' ||
    !isText(user.id) ||
    !isText(user.email) ||
    typeof user.emailVerified !== 'boolean'
  ) {
    throw new ReviewedAppleAuthContractError(operationId);
  }
  const { accessToken, refreshToken, expiresIn } = data;
  const { id, email, emailVerified } = user;
  return { accessToken, refreshToken, expiresIn, user: { id, email, emailVerified } };
}

export const UNLINKED: AppleIdentityState = { linked: false, canUnlink: false, finalMethod: false };

export function parseIdentity(data: unknown, operationId: string): AppleIdentityState {
  if (!isRecord(data) || typeof data.passwordEnabled !== 'boolean' || !Array.isArray(data.identities)) {
    throw new ReviewedAppleAuthContractError(operationId);
  }
  const { passwordEnabled } = data;
  const apple = data.identities.filter(isRecord).find(({ provider }) => provider === 'apple');
  if (!apple) return { ...UNLINKED, passwordEnabled };
  const { linkedAt, authorizationState, unlinkable } = apple;
  if (!isText(linkedAt) || !isText(authorizationState)) {
    throw new ReviewedAppleAuthContractError(operationId);
  }
  const canUnlink = typeof unlinkable === 'boolean' ? unlinkable : passwordEnabled;
  return {
    linked: true,
    canUnlink,
    finalMethod: !canUnlink,
    passwordEnabled,
    linkedAt,
    authorizationState:
      authorizationState === 'active' || authorizationState === 'consent_revoked'
        ? authorizationState
        : 'unknown',
  };
}

const DELETION_STATUSES: readonly unknown[] = [
  'pending',
  'processing',
  'completed',
  'cancelled',
] satisfies AccountDeletionStatus[];

export function parseDeletion(data: unknown, operationId: string): AccountDeletionRequest {
  const record = isRecord(data) ? data : {};
  const {
    requestId,
    status,
    requestedAt,
    scheduledPurgeAt,
    cancellableUntil,
    processingStartedAt,
    completedAt,
    cancelledAt,
    retainedRecordCategories,
    publicStatusUrl,
  } = record;
  if (
    !isText(requestId) ||
    !DELETION_STATUSES.includes(status) ||
    !isText(requestedAt) ||
    !isText(scheduledPurgeAt) ||
    !isText(cancellableUntil) ||
    !isTextOrNull(processingStartedAt) ||
    !isTextOrNull(completedAt) ||
    !isTextOrNull(cancelledAt) ||
    !Array.isArray(retainedRecordCategories) ||
    !retainedRecordCategories.every(isText) ||
    !(publicStatusUrl === undefined || isText(publicStatusUrl))
  ) {
    throw new ReviewedAppleAuthContractError(operationId);
  }
  return {
    requestId,
    status: status as AccountDeletionStatus,
    requestedAt,
    scheduledPurgeAt,
    cancellableUntil,
    processingStartedAt,
    completedAt,
    cancelledAt,
    retainedRecordCategories,
    ...(publicStatusUrl === undefined ? {} : { publicStatusUrl }),
  };
}
