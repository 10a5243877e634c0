import { mergeSignals } from '@/core/operations/dispatch';
import { type Line, openLine } from '@/core/operations/line';
import { keepNothing } from '@/core/platform/keepNothing';
import { MAX_DOCUMENT_BYTES } from './ownerDocument';
import {
  type PublicVideoLocation,
  parsePublicVideoAssetUrl,
  parsePublicVideoScriptUrl,
  parsePublisherEbookAssetUrl,
} from './publicFileUrls';
import { isRedirected } from './redirects';

// Two hosts outside of the API serve files to everybody. What comes from them is not trusted: only addresses of a
// fixed form are asked for, and no text is handed on before its status, type, size and encoding are in order.

export const PUBLIC_VIDEO_PROBE_TIMEOUT_MS = 8000;

const MAX_PUBLISHER_DOCUMENT_BYTES = 1_048_576;

/** The first type of a kind is the one that is asked for. */
const PUBLISHER_DOCUMENT_TYPES = {
  json: ['application/json'],
  markdown: ['text/markdown', 'text/plain'],
} as const;

export type PublicStaticRefusal =
  | 'invalid-url'
  | 'redirect-rejected'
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
  /** With the status, if there was an answer. */
  | { state: 'unavailable'; reason: PublicStaticRefusal; status?: number };

type Outcome<State extends PublicStaticResult['state']> = Extract<
  PublicStaticResult,
  { state: State | 'unavailable' }
>;

/** Nothing here throws: what goes wrong is "unavailable", and the reason says why. */
export interface PublicStaticPort {
  inspectVideoScript(url: string, youtubeVideoId?: string): Outcome<'valid-url'>;
  /** Whether a video is there to be played, without loading any of it. */
  probeVideo(url: string, youtubeVideoId?: string, signal?: AbortSignal): Promise<Outcome<'available'>>;
  loadVideoScript(url: string, youtubeVideoId?: string, signal?: AbortSignal): Promise<Outcome<'body'>>;
  loadPublisherEbookDocument(
    url: string,
    kind: keyof typeof PUBLISHER_DOCUMENT_TYPES,
    signal?: AbortSignal,
  ): Promise<Outcome<'body'>>;
}

/** Ends a load whose answer is not taken. */
class Refusal extends Error {
  constructor(
    readonly reason: PublicStaticRefusal,
    readonly status: number,
  ) {
    super(reason);
  }
}

const unavailable = (reason: PublicStaticRefusal): Outcome<never> => ({ state: 'unavailable', reason });

async function settle<Success>(
  caller: AbortSignal | undefined,
  load: (line: Line) => Promise<Success>,
): Promise<Success | Outcome<never>> {
  const line = openLine(caller);
  try {
    return await load(line);
  } catch (error) {
    line.hangUp();
    if (!(error instanceof Refusal)) return unavailable('network-error');
    return { ...unavailable(error.reason), status: error.status };
  } finally {
    line.close();
  }
}

const headerOf = (response: Response, name: string) => response.headers.get(name)?.trim().toLowerCase() ?? '';
const mediaTypeOf = (response: Response) => headerOf(response, 'content-type').split(';')[0]?.trim() ?? '';

/** The text of a body that is no longer than allowed and, where its length is known, has exactly that length. */
async function readText(
  line: Line,
  response: Response,
  maxBytes: number,
  exactBytes?: number,
): Promise<Outcome<'body'>> {
  const chunks: Uint8Array[] = [];
  let size = 0;
  for await (const chunk of line.pieces(response)) {
    chunks.push(chunk);
    size += chunk.length;
    if (size > maxBytes) break;
  }
  if (size > maxBytes || size !== (exactBytes ?? size))
    throw new Refusal('content-length-rejected', response.status);

  const decoder = new TextDecoder('utf-8', { fatal: true });
  try {
    const text = chunks.map((chunk) => decoder.decode(chunk, { stream: true })).join('') + decoder.decode();
    return { state: 'body', text };
  } catch {
    throw new Refusal('invalid-utf8', response.status);
  }
}

export function createPublicStaticPort(send: typeof fetch = fetch): PublicStaticPort {
  async function open(line: Line, url: string, accept: string, init: RequestInit = {}): Promise<Response> {
    const headers = new Headers({ Accept: accept });
    if (init.cache === 'no-store') keepNothing(headers);
    const { signal } = line;
    const response = await line.next(
      send(url, { ...init, headers, credentials: 'omit', redirect: 'manual', signal }),
    );
    if (isRedirected(response, url)) throw new Refusal('redirect-rejected', response.status);
    if (response.status !== 200) throw new Refusal('http-error', response.status);
    return response;
  }

  return {
    inspectVideoScript(url, youtubeVideoId) {
      const script = parsePublicVideoScriptUrl(url, youtubeVideoId);
      return script ? { state: 'valid-url', script } : unavailable('invalid-url');
    },

    async probeVideo(url, youtubeVideoId, callerSignal) {
      const video = parsePublicVideoAssetUrl(url, youtubeVideoId);
      if (!video) return unavailable('invalid-url');
      const { signal, cleanup, timedOut } = mergeSignals(callerSignal, PUBLIC_VIDEO_PROBE_TIMEOUT_MS);
      const result = await settle(signal, async (line) => {
        const response = await open(line, video.url, 'video/mp4', { method: 'HEAD', cache: 'no-store' });
        if (mediaTypeOf(response) !== 'video/mp4')
          throw new Refusal('content-type-rejected', response.status);
        const length = headerOf(response, 'content-length');
        if (!/^\d+$/.test(length) || Number(length) === 0) {
          throw new Refusal('content-length-rejected', response.status);
        }
        return { state: 'available' as const, video };
      });
      cleanup();
      return timedOut() ? unavailable('timeout') : result;
    },

    async loadVideoScript(url, youtubeVideoId, signal) {
      const script = parsePublicVideoScriptUrl(url, youtubeVideoId);
      if (!script) return unavailable('invalid-url');
      return settle(signal, async (line) => {
        const response = await open(line, script.url, 'text/plain', { cache: 'no-store' });
        const type = headerOf(response, 'content-type').split(';');
        if (type.map((part) => part.trim()).join(';') !== 'text/plain;charset=utf-8') {
          throw new Refusal('content-type-rejected', response.status);
        }
        const encoding = headerOf(response, 'content-encoding') || 'identity';
        if (!['identity', 'gzip', 'br'].includes(encoding)) {
          throw new Refusal('content-encoding-rejected', response.status);
        }
        const length = headerOf(response, 'content-length');
        if (length && !(/^\d+$/.test(length) && Number(length) <= MAX_DOCUMENT_BYTES)) {
          throw new Refusal('content-length-rejected', response.status);
        }
        // A packed body arrives unpacked, and longer than it was declared.
        const isExact = length !== '' && encoding === 'identity';
        return readText(line, response, MAX_DOCUMENT_BYTES, isExact ? Number(length) : undefined);
      });
    },

    async loadPublisherEbookDocument(text, kind, signal) {
      const url = parsePublisherEbookAssetUrl(text);
      if (!url) return unavailable('invalid-url');
      const types: readonly string[] = PUBLISHER_DOCUMENT_TYPES[kind];
      return settle(signal, async (line) => {
        const response = await open(line, url, PUBLISHER_DOCUMENT_TYPES[kind][0]);
        if (!types.includes(mediaTypeOf(response)))
          throw new Refusal('content-type-rejected', response.status);
        return readText(line, response, MAX_PUBLISHER_DOCUMENT_BYTES);
      });
    },
  };
}
