import { TransportError, UnknownOperationError } from '@/core/contract/callErrors';
import type { OperationId } from '@/core/contract/registry';
import { checkRequest } from '@/core/operations/checkRequest';
import type { SilenceLimits } from '@/core/operations/connection';
import { dispatch, timeoutFor } from '@/core/operations/dispatch';
import { resolveOperation } from '@/core/operations/lookup';
import { guardMobilePath } from '@/core/operations/pathGuard';
import { TIMEOUTS_MS } from '@/core/operations/pipeline';
import type { PipelineDependencies } from '@/core/operations/types';

export interface StreamRequestDependencies
  extends Pick<PipelineDependencies, 'config' | 'identity' | 'session' | 'telemetry'> {
  /** A `fetch` whose answers can be read while they arrive. */
  streamingFetch: typeof fetch;
}

export interface StreamRequest {
  /** The operation that the caller means: a path that leads to another one is refused. */
  operationId: OperationId;
  path: string;
  method: string;
  headers?: HeadersInit;
  body?: string;
  /** How often a feed has failed to open just before. */
  failures?: number;
  /** The only way to end the request or its stream early. */
  signal?: AbortSignal;
}

/**
 * An assistant may think for so long before its next word, and is paid for it. A reply that is silent for
 * longer has died unheard, and sooner when the phone has another network by then.
 */
export const MAX_REPLY_SILENCE_MS = 300_000;
export const REPLY_PATIENCE: SilenceLimits = { ms: MAX_REPLY_SILENCE_MS, onNewNetworkMs: 60_000 };

export type GuardedStreamRequest = (request: StreamRequest) => Promise<Response>;

const WORDING = {
  upgrade: 'CLIENT_UPGRADE_REQUIRED — stream rejected locally',
  deletion: 'ACCOUNT_DELETION_PENDING — stream rejected locally',
  citesDeletion: false,
};

/** The road of streamed operations: one attempt, and the body is the caller's to read. */
export function createGuardedStreamRequest(dependencies: StreamRequestDependencies): GuardedStreamRequest {
  const { config, telemetry } = dependencies;
  const allowedOrigin = new URL(config.apiOrigin).origin;

  return async function guardedStreamRequest({
    operationId,
    path,
    headers,
    body,
    failures = 0,
    signal,
    ...request
  }) {
    const url = new URL(path, allowedOrigin);
    if (url.origin !== allowedOrigin) throw new TransportError('origin', { operationId });
    url.pathname = guardMobilePath(url.pathname);

    const method = request.method.toUpperCase();
    const operation = resolveOperation(method, url.pathname);
    const report = (kind: string, status: number | null) =>
      telemetry?.onError?.({ operationId, method, pathTemplate: operation?.path ?? null, kind, status });
    const isStream = operation?.transport === 'ui-message-stream' || operation?.transport === 'resumable-sse';
    if (operation?.operationId !== operationId || !isStream) {
      report('unknown-operation', null);
      throw new UnknownOperationError(method, url.pathname);
    }
    checkRequest(operation, config.profile, WORDING, report);

    let sends = 0;
    return dispatch(
      {
        ...dependencies,
        fetch: dependencies.streamingFetch,
        telemetry: {
          ...telemetry,
          onRequest: (event) => telemetry?.onRequest?.({ ...event, attempt: ++sends }),
        },
      },
      {
        operation,
        url,
        method,
        headers: new Headers(headers),
        body,
        signal,
        // A feed answers at once and can ask again. For a reply its caller waits.
        timeoutMs:
          operation.transport === 'resumable-sse' ? timeoutFor(TIMEOUTS_MS.json, failures + 1) : undefined,
        attempts: 1,
        accepts: (response) => response.ok,
      },
    );
  };
}
