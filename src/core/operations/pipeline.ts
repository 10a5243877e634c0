import {
  PublicAnonymousOperationError,
  TransportError,
  UnknownOperationError,
} from '@/core/contract/callErrors';
import { checkRequest } from './checkRequest';
import { dispatch, LONGEST_LIMIT_MS } from './dispatch';
import { type ResolvedOperation, resolveOperation } from './lookup';
import { guardMobilePath } from './pathGuard';
import type { PipelineDependencies } from './types';

/** How long the first attempt may wait for its answer, by transport. Streams stay open. */
export const TIMEOUTS_MS: { json: number } & Partial<Record<ResolvedOperation['transport'], number>> = {
  json: 15_000,
  binary: 60_000,
};

const WORDING = {
  upgrade: 'client upgrade required — operation rejected locally',
  deletion: 'account deletion pending — write rejected locally',
  citesDeletion: true,
};

function attemptBudget({ replay }: ResolvedOperation, headers: Headers): number {
  if (replay === 'safe-read') return 3;
  return replay === 'contract-idempotent' && headers.has('Idempotency-Key') ? 2 : 1;
}

/** The body in a form that can be sent again. */
async function readBody(source: Request | Response, operation: ResolvedOperation) {
  if (operation.transport === 'binary') return source.arrayBuffer();
  return (await source.text()) || undefined;
}

export type PipelineFetch = (input: RequestInfo | URL, init?: RequestInit) => Promise<Response>;

/**
 * A `fetch` for the operations of the server and nothing else. It resolves with a success or a 304 and throws every
 * other outcome.
 */
export function createPipelineFetch(dependencies: PipelineDependencies): PipelineFetch {
  const { config, telemetry } = dependencies;
  const allowedOrigin = new URL(config.apiOrigin).origin;
  const anonymous = dependencies.authMode === 'omit-public-anonymous';

  return async function pipelineFetch(input, init = {}) {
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
    checkRequest(operation, config.profile, WORDING, report);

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
      // What goes out only once has no second try for an answer that comes late.
      timeoutMs: timeoutMs && attempts === 1 ? LONGEST_LIMIT_MS : timeoutMs,
      attempts,
      anonymous,
      accepts: (response) => response.ok || response.status === 304,
      failureMessage: (kind) => `${kind} while calling ${operation.path}`,
    });
  };
}
