import { isWifiSignInPage, retryAfterOf, TransportError } from '@/core/contract/callErrors';
import { type Connection, openConnection } from '@/core/operations/connection';
import { mergeSignals, timeoutFor } from '@/core/operations/timeouts';
import { waitForRetry } from '@/core/operations/waitForRetry';
import { disableHttpCache } from '@/core/platform/httpCache';
import { reportRequestResult } from '@/core/reachability';
import { MAX_DOCUMENT_BYTES } from './ownerDocument';
import {
  type PublicVideoLocation,
  parsePublicVideoAssetUrl,
  parsePublicVideoScriptUrl,
  parsePublisherEbookAssetUrl,
} from './publicFileUrls';
import { isRedirected } from './redirects';

// Loads files from two public hosts outside the API. These hosts are not trusted: only URLs of a fixed form are
// requested, and a text is returned only when its status, type, size and encoding are correct. Lost requests are
// retried, as in the API.

export const PUBLIC_VIDEO_PROBE_TIMEOUT_MS = 8000;

const ATTEMPTS = 3;

const MAX_PUBLISHER_DOCUMENT_BYTES = 1_048_576;

/** The first type is sent in the request. All of them are accepted in the response. */
const PUBLISHER_DOCUMENT_TYPES = {
  json: ['application/json'],
  markdown: ['text/markdown', 'text/plain'],
} as const;

export type PublicStaticFailure =
  | 'invalid-url'
  | 'redirect-rejected'
  /** The sign-in page of a WiFi has responded instead of the host. */
  | 'portal'
  | 'http-error'
  | 'content-type-rejected'
  | 'content-length-rejected'
  | 'content-encoding-rejected'
  | 'invalid-utf8'
  | 'network-error'
  | 'timeout';

export type PublicStaticResult =
  | { state: 'valid-url'; script: PublicVideoLocation }
  | { state: 'available'; video: PublicVideoLocation }
  | { state: 'body'; text: string }
  /** `status` is set when the host has responded. */
  | { state: 'unavailable'; reason: PublicStaticFailure; status?: number; retryAfterMs?: number };

type Outcome<State extends PublicStaticResult['state']> = Extract<
  PublicStaticResult,
  { state: State | 'unavailable' }
>;

const UNREACHABLE_REASONS: PublicStaticFailure[] = [
  'network-error',
  'timeout',
  'redirect-rejected',
  'portal',
];

/**
 * Returns the error to throw when a file could not be loaded for a temporary reason, so that callers can treat it like
 * an error of the API. Null when the host itself has responded that the file is not available.
 */
export function temporaryErrorFor(result: Outcome<never>): TransportError | null {
  const { reason, status = 0, retryAfterMs } = result;
  if (UNREACHABLE_REASONS.includes(reason))
    return new TransportError(reason === 'timeout' ? 'timeout' : 'network');
  return status === 429 || status >= 500 ? new TransportError('unknown', { status, retryAfterMs }) : null;
}

/** These functions never throw. A failure is returned as "unavailable", with a reason. */
export interface PublicStaticPort {
  inspectVideoScript(url: string, youtubeVideoId?: string): Outcome<'valid-url'>;
  /** Checks whether a video can be played, without loading it. */
  probeVideo(url: string, youtubeVideoId?: string, signal?: AbortSignal): Promise<Outcome<'available'>>;
  loadVideoScript(url: string, youtubeVideoId?: string, signal?: AbortSignal): Promise<Outcome<'body'>>;
  loadPublisherEbookDocument(
    url: string,
    kind: keyof typeof PUBLISHER_DOCUMENT_TYPES,
    signal?: AbortSignal,
  ): Promise<Outcome<'body'>>;
}

/** Thrown when a response is not accepted. */
class RejectedResponse extends Error {
  readonly status: number;
  readonly retryAfterMs?: number;

  constructor(
    readonly reason: PublicStaticFailure,
    { status, headers }: Response,
  ) {
    super(reason);
    this.status = status;
    this.retryAfterMs = retryAfterOf(headers) ?? undefined;
  }
}

const unavailable = (reason: PublicStaticFailure): Outcome<never> => ({ state: 'unavailable', reason });

interface Load {
  url: string;
  caller?: AbortSignal;
  /** The time limit for the first attempt. Without it, an attempt may take as long as data keeps arriving. */
  limitMs?: number;
}

async function loadOnce<Success>(
  { caller, limitMs }: Load,
  attempt: number,
  load: (connection: Connection) => Promise<Success>,
): Promise<Success | Outcome<never>> {
  const limit = mergeSignals(caller, limitMs && timeoutFor(limitMs, attempt));
  const connection = openConnection(limit.signal);
  try {
    return await load(connection);
  } catch (error) {
    connection.abort();
    if (limit.timedOut()) return unavailable('timeout');
    if (!(error instanceof RejectedResponse)) return unavailable('network-error');
    const { reason, status, retryAfterMs } = error;
    return { ...unavailable(reason), status, ...(retryAfterMs !== undefined && { retryAfterMs }) };
  } finally {
    connection.close();
    limit.cleanup();
  }
}

async function loadWithRetries<Success extends { state: string }>(
  request: Load,
  load: (connection: Connection) => Promise<Success>,
): Promise<Success | Outcome<never>> {
  const { url, caller } = request;
  for (let attempt = 1; ; attempt += 1) {
    const result = await loadOnce(request, attempt, load);
    if (caller?.aborted) return result;
    const error = 'reason' in result ? temporaryErrorFor(result) : null;
    reportRequestResult(url, !error);
    if (!error || !(await waitForRetry(error, { attempt, attempts: ATTEMPTS, signal: caller })))
      return result;
  }
}

const headerOf = (response: Response, name: string) => response.headers.get(name)?.trim().toLowerCase() ?? '';
const mediaTypeOf = (response: Response) => headerOf(response, 'content-type').split(';')[0]?.trim() ?? '';

/** Returns the declared length of the body; null for a compressed one, because it is longer after decompression. */
function declaredLength(response: Response): number | null {
  const isCompressed = !['', 'identity'].includes(headerOf(response, 'content-encoding'));
  const length = headerOf(response, 'content-length');
  return isCompressed || !/^\d+$/.test(length) ? null : Number(length);
}

/**
 * Reads a body up to the maximum size. Compares its length with the declared one, because a lost connection can look
 * like the end of the body.
 */
async function readText(
  connection: Connection,
  response: Response,
  maxBytes: number,
): Promise<Outcome<'body'>> {
  const chunks: Uint8Array[] = [];
  let size = 0;
  for await (const chunk of connection.chunks(response)) {
    chunks.push(chunk);
    size += chunk.length;
    if (size > maxBytes) break;
  }
  if (size > maxBytes || size !== (declaredLength(response) ?? size)) {
    throw new RejectedResponse('content-length-rejected', response);
  }

  const decoder = new TextDecoder('utf-8', { fatal: true });
  try {
    const text = chunks.map((chunk) => decoder.decode(chunk, { stream: true })).join('') + decoder.decode();
    return { state: 'body', text };
  } catch {
    throw new RejectedResponse('invalid-utf8', response);
  }
}

export function createPublicStaticPort(send: typeof fetch = fetch): PublicStaticPort {
  async function open(
    connection: Connection,
    url: string,
    accept: string,
    init: RequestInit = {},
  ): Promise<Response> {
    const headers = new Headers({ Accept: accept });
    // The length of a compressed response is unknown. Browsers ignore this header.
    if (init.method === 'HEAD') headers.set('Accept-Encoding', 'identity');
    if (init.cache === 'no-store') disableHttpCache(headers);
    const { signal } = connection;
    const response = await connection.waitFor(
      send(url, { ...init, headers, credentials: 'omit', redirect: 'manual', signal }),
    );
    if (isRedirected(response, url)) throw new RejectedResponse('redirect-rejected', response);
    if (isWifiSignInPage(response)) throw new RejectedResponse('portal', response);
    if (response.status !== 200) throw new RejectedResponse('http-error', response);
    return response;
  }

  return {
    inspectVideoScript(url, youtubeVideoId) {
      const script = parsePublicVideoScriptUrl(url, youtubeVideoId);
      return script ? { state: 'valid-url', script } : unavailable('invalid-url');
    },

    async probeVideo(url, youtubeVideoId, caller) {
      const video = parsePublicVideoAssetUrl(url, youtubeVideoId);
      if (!video) return unavailable('invalid-url');
      const { url: address } = video;
      return loadWithRetries(
        { url: address, caller, limitMs: PUBLIC_VIDEO_PROBE_TIMEOUT_MS },
        async (connection) => {
          const response = await open(connection, address, 'video/mp4', {
            method: 'HEAD',
            cache: 'no-store',
          });
          if (mediaTypeOf(response) !== 'video/mp4')
            throw new RejectedResponse('content-type-rejected', response);
          const length = headerOf(response, 'content-length');
          if (!/^\d+$/.test(length) || Number(length) === 0) {
            throw new RejectedResponse('content-length-rejected', response);
          }
          return { state: 'available' as const, video };
        },
      );
    },

    async loadVideoScript(url, youtubeVideoId, caller) {
      const script = parsePublicVideoScriptUrl(url, youtubeVideoId);
      if (!script) return unavailable('invalid-url');
      return loadWithRetries({ url: script.url, caller }, async (connection) => {
        const response = await open(connection, script.url, 'text/plain', { cache: 'no-store' });
        const type = headerOf(response, 'content-type').split(';');
        if (type.map((part) => part.trim()).join(';') !== 'text/plain;charset=utf-8') {
          throw new RejectedResponse('content-type-rejected', response);
        }
        const encoding = headerOf(response, 'content-encoding') || 'identity';
        if (!['identity', 'gzip', 'br'].includes(encoding)) {
          throw new RejectedResponse('content-encoding-rejected', response);
        }
        const length = headerOf(response, 'content-length');
        if (length && !(/^\d+$/.test(length) && Number(length) <= MAX_DOCUMENT_BYTES)) {
          throw new RejectedResponse('content-length-rejected', response);
        }
        return readText(connection, response, MAX_DOCUMENT_BYTES);
      });
    },

    async loadPublisherEbookDocument(text, kind, caller) {
      const url = parsePublisherEbookAssetUrl(text);
      if (!url) return unavailable('invalid-url');
      const types: readonly string[] = PUBLISHER_DOCUMENT_TYPES[kind];
      return loadWithRetries({ url, caller }, async (connection) => {
        const response = await open(connection, url, PUBLISHER_DOCUMENT_TYPES[kind][0]);
        if (!types.includes(mediaTypeOf(response)))
          throw new RejectedResponse('content-type-rejected', response);
        return readText(connection, response, MAX_PUBLISHER_DOCUMENT_BYTES);
      });
    },
  };
}
