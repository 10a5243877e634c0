import type { Invoke, OperationId } from '@/core/operations';
import { newIdempotencyKey } from '@/core/operations/idempotencyKey';
import type { AppleCredential } from '@/core/platform/types';
import { services } from '@/core/services';
import {
  type AppleAuthRequest,
  type AppleAuthResponse,
  type AppleAuthRole,
  type AppleAuthTransport,
  type AppleIdentityBackend,
  REVIEWED_APPLE_AUTH_OPERATION_IDS as OPERATIONS,
  ReviewedAppleAuthContractError,
  REVIEWED_APPLE_AUTH_STATUSES as STATUSES,
} from './contract';
import { parseDeletion, parseIdentity, parseTokens, UNLINKED } from './parseResponses';

const KEY = /^[0-9a-f]{8}-[0-9a-f]{4}-[1-5][0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/;

/**
 * The server operations that need an Apple credential. Requests are frozen, so that a retry sends exactly the same one.
 */
export function createReviewedSourceAppleIdentityBackend({
  transport,
  uuid,
}: {
  transport: AppleAuthTransport;
  uuid: () => string;
}): AppleIdentityBackend {
  async function send(
    role: AppleAuthRole,
    headers: Record<string, string>,
    body?: Record<string, unknown>,
  ): Promise<AppleAuthResponse> {
    const operationId = OPERATIONS[role];
    const request: AppleAuthRequest = Object.freeze({
      operationId,
      headers: Object.freeze(headers),
      ...(body ? { body: Object.freeze(body) } : {}),
    });
    const response = await transport.execute(request);
    if (!STATUSES[role].success.includes(response.status)) {
      throw new ReviewedAppleAuthContractError(operationId);
    }
    return response;
  }

  async function sendCredential(
    role: AppleAuthRole,
    { identityToken, authorizationCode, rawNonce }: AppleCredential,
    { headers = {}, body = {} } = {},
  ): Promise<unknown> {
    const key = uuid().toLowerCase();
    if (!KEY.test(key)) throw new ReviewedAppleAuthContractError('Idempotency-Key');
    const { data } = await send(
      role,
      { ...headers, 'Idempotency-Key': key },
      { identityToken, authorizationCode, rawNonce, ...body },
    );
    return data;
  }

  return {
    async signIn(credential) {
      const headers = { 'X-Client-Platform': 'native' };
      return parseTokens(await sendCredential('signIn', credential, { headers }), OPERATIONS.signIn);
    },
    async listIdentity() {
      return parseIdentity((await send('list', {})).data, OPERATIONS.list);
    },
    async linkIdentity(credential) {
      return parseIdentity(await sendCredential('link', credential), OPERATIONS.link);
    },
    async unlinkIdentity(credential) {
      await sendCredential('unlink', credential);
      return { ...UNLINKED };
    },
    async createDeletionRequest(credential) {
      const body = { acknowledgeSubscriptionNotice: true };
      return parseDeletion(await sendCredential('deletion', credential, { body }), OPERATIONS.deletion);
    },
  };
}

const WRITE_HEADERS = ['Idempotency-Key'];

/** The allowed operations, with the headers that each needs. */
const PUBLISHED = new Map<string, readonly string[]>([
  [OPERATIONS.signIn, ['X-Client-Platform', 'Idempotency-Key']],
  [OPERATIONS.list, []],
  [OPERATIONS.link, WRITE_HEADERS],
  [OPERATIONS.unlink, WRITE_HEADERS],
  [OPERATIONS.deletion, WRITE_HEADERS],
]);

/** Sends requests through the app's request pipeline. */
export function createPublishedAppleAuthTransport({ invoke }: { invoke?: Invoke } = {}): AppleAuthTransport {
  return {
    async execute({ operationId, headers, body }) {
      const needed = PUBLISHED.get(operationId);
      if (!needed) throw new ReviewedAppleAuthContractError('published-operation-registry');
      const header: Record<string, string> = {};
      for (const name of needed) {
        const value = headers[name];
        if (!value) throw new ReviewedAppleAuthContractError(`${operationId}:${name}`);
        header[name] = value;
      }
      const call = invoke ?? services().invoke;
      const { data, response } = await call(operationId as OperationId, body && { params: { header }, body });
      return { status: response.status, data };
    },
  };
}

export const createPublishedAppleIdentityBackend = ({
  invoke,
  uuid = newIdempotencyKey,
}: {
  invoke?: Invoke;
  uuid?: () => string;
} = {}): AppleIdentityBackend =>
  createReviewedSourceAppleIdentityBackend({
    transport: createPublishedAppleAuthTransport({ invoke }),
    uuid,
  });

/** Retries a failed request once, unchanged, when `shouldRetry` returns true. */
export const createReviewedAppleAuthRetryTransport = ({
  transport,
  shouldRetry,
}: {
  transport: AppleAuthTransport;
  shouldRetry: (error: unknown) => boolean;
}): AppleAuthTransport => ({
  async execute(request) {
    try {
      return await transport.execute(request);
    } catch (error) {
      if (!shouldRetry(error)) throw error;
      return transport.execute(request);
    }
  },
});
