import { flag, INVALID, id, number, oneOf, type Parser, record, text } from '@/core/contract/parsers';
import type { AccountDeletionRequest } from '@/core/contract/records/account';
import type { AuthTokens } from '@/core/contract/records/auth';
import { isRecord } from '@/core/isRecord';
import { type AppleIdentityState, ReviewedAppleAuthContractError } from './contract';

// These responses are checked more strictly than others: one invalid field rejects the whole response. Fields that are
// not listed here are removed.

const textOrNull: Parser<string | null> = (value) => (value == null ? null : text(value));
const textOrNone: Parser<string | undefined> = (value) => (value == null ? undefined : text(value));
const texts: Parser<string[]> = (value) =>
  Array.isArray(value) && value.every((each) => text(each) !== INVALID) ? value : INVALID;

const parserOf =
  <Value>(read: Parser<Value>) =>
  (data: unknown, operationId: string): Value => {
    const value = read(data);
    if (value === INVALID) throw new ReviewedAppleAuthContractError(operationId);
    return value as Value;
  };

export const parseTokens = parserOf<AuthTokens>(
  record({
    accessToken: text,
    refreshToken: text,
    expiresIn: number,
    user: record({ id, email: text, emailVerified: flag }),
  }),
);

export const UNLINKED: AppleIdentityState = { linked: false, canUnlink: false, finalMethod: false };

const parseApple = parserOf(record({ linkedAt: text, authorizationState: text }));

export function parseIdentity(data: unknown, operationId: string): AppleIdentityState {
  if (!isRecord(data) || typeof data.passwordEnabled !== 'boolean' || !Array.isArray(data.identities)) {
    throw new ReviewedAppleAuthContractError(operationId);
  }
  const { passwordEnabled } = data;
  const apple = data.identities.filter(isRecord).find(({ provider }) => provider === 'apple');
  if (!apple) return { ...UNLINKED, passwordEnabled };
  const { linkedAt, authorizationState } = parseApple(apple, operationId);
  const canUnlink = typeof apple.unlinkable === 'boolean' ? apple.unlinkable : passwordEnabled;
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

export const parseDeletion = parserOf<AccountDeletionRequest>(
  record({
    requestId: id,
    status: oneOf('pending', 'processing', 'completed', 'cancelled'),
    requestedAt: text,
    scheduledPurgeAt: text,
    cancellableUntil: text,
    processingStartedAt: textOrNull,
    completedAt: textOrNull,
    cancelledAt: textOrNull,
    retainedRecordCategories: texts,
    publicStatusUrl: textOrNone,
  }),
);
