import {
  PublicAnonymousOperationError,
  TransportError,
  UnknownOperationError,
} from '@/core/contract/callErrors';
import { checkRequest } from './checkRequest';
import { type Call, dispatch } from './dispatch';
import { type ResolvedOperation, resolveOperation } from './lookup';
import { guardMobilePath } from './pathGuard';
import { MAX_TIMEOUT_MS, TIMEOUTS_MS } from './timeouts';
import type { PipelineDependencies } from './types';

const REJECTION_TEXTS = {
  upgrade: 'client upgrade required — operation rejected locally',
  deletion: 'account deletion pending — write rejected locally',
  hasDeletionId: true,
};

function attemptBudget({ replay }: ResolvedOperation, headers: Headers): number {
  if (replay === 'safe-read') return 3;
  return replay === 'contract-idempotent' && headers.has('Idempotency-Key') ? 2 : 1;
}

/** Reads the body, so that a retry can send it again. */
async function readBody(source: Request | Response, operation: ResolvedOperation) {
  if (operation.transport === 'binary') return source.arrayBuffer();
  return (await source.text()) || undefined;
}

/** Takes the arguments of `fetch`, and a function that reads the response. */
export type Pipeline = <Content>(
  input: RequestInfo | URL,
  init: RequestInit,
  read: Call<Content>['read'],
) => Promise<Content>;

/** Sends requests for the operations of the server only. Accepts a 2xx or a 304, and throws in all other cases. */
export function createPipeline(dependencies: PipelineDependencies): Pipeline {
  const { config, telemetry } = dependencies;
  const allowedOrigin = new URL(config.apiOrigin).origin;
  const anonymous = dependencies.authMode === 'omit-public-anonymous';

  return async function sendRequest(input, init, read) {
    const request = input instanceof Request ? input : undefined;
    const url = new URL(request ? request.url : String(input));
    if (url.origin !== allowedOrigin) {
      throw new TransportError('origin', { message: `request to ${url.origin} is outside the API origin` });
    }
    url.pathname = guardMobilePath(url.pathname);

    const method = (init.method ?? request?.method ?? 'GET').toUpperCase();
    const operation = resolveOperation(method, url.pathname);
    const report = (kind: string, status: number | null) =>
      telemetry?.onError?.({
        operationId: operation?.operationId ?? null,
        method,
        pathTemplate: operation?.path ?? null,
        kind,
        status,
      });
    if (!operation) {
      report('unknown-operation', null);
      throw new UnknownOperationError(method, url.pathname);
    }
    if (anonymous && operation.billingClass !== 'public_anonymous') {
      report('anonymous-operation-rejected', null);
      throw new PublicAnonymousOperationError(operation.operationId);
    }
    checkRequest(operation, config.profile, REJECTION_TEXTS, report);

    const headers = new Headers(init.headers ?? request?.headers);
    const source = init.body == null ? request : new Response(init.body);
    const body =
      source && method !== 'GET' && method !== 'HEAD' ? await readBody(source, operation) : undefined;
    if (body !== undefined && operation.transport === 'json' && !headers.has('Content-Type')) {
      headers.set('Content-Type', 'application/json');
    }

    const attempts = attemptBudget(operation, headers);
    const timeoutMs = TIMEOUTS_MS[operation.transport];
    return dispatch(dependencies, {
      operation,
      url,
      method,
      headers,
      body,
      signal: init.signal ?? request?.signal,
      // Without a retry, a response that comes too late would be lost. So the only attempt gets the longest timeout.
      timeoutMs: timeoutMs && attempts === 1 ? MAX_TIMEOUT_MS : timeoutMs,
      attempts,
      anonymous,
      accepts: (response) => response.ok || response.status === 304,
      read,
      failureMessage: (kind) => `${kind} while calling ${operation.path}`,
    });
  };
}
