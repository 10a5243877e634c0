import { isApiError, isTransportError, TransportError } from '@/core/contract/callErrors';
import type { OperationId } from '@/core/contract/registry';
import type { ChatStreamEvent, ChatStreamPart } from './chatStream';
import { createSseParser } from './sseParser';
import type { GuardedStreamRequest } from './streamRequest';

export const CHAT_STREAM_OPERATIONS = [
  'sendMessage',
  'sendPageChatMessage',
  'sendStudyConversationMessage',
] as const satisfies OperationId[];

/** Names the form of the parts in a streamed reply; a server that sends another form says so here. */
export const UI_MESSAGE_STREAM_HEADER = 'X-UI-Message-Stream';
export const UI_MESSAGE_STREAM_VERSION = 'v1';

/** The data of the event that ends a whole reply. A body that ends without it was cut off. */
const TERMINATOR = '[DONE]';

/** The server refused the reply before anything was started or charged. */
export class StreamHandshakeError extends Error {
  override readonly name = 'StreamHandshakeError';

  constructor(
    readonly status: number,
    cause: unknown,
  ) {
    super(`stream refused (${status})`, { cause });
  }
}

export interface ChatStreamTransport {
  open(request: {
    operationId: (typeof CHAT_STREAM_OPERATIONS)[number];
    path: string;
    body: unknown;
    signal?: AbortSignal;
  }): Promise<{ events: AsyncGenerator<ChatStreamEvent, void> }>;
}

/** The body as it arrives. Whoever stops reading early releases it; an aborted one fails. */
export async function* bodyChunks(
  response: Response,
  signal?: AbortSignal,
): AsyncGenerator<Uint8Array, void> {
  const reader = response.body?.getReader();
  if (!reader) return;
  // Without effect on a body that has ended.
  const release = () => {
    reader.cancel().catch(() => {});
  };
  // A phone never ends the reading of a body whose request was aborted before the first piece was asked for.
  signal?.addEventListener('abort', release);
  if (signal?.aborted) release();
  try {
    for (;;) {
      const { done, value } = await reader.read();
      if (signal?.aborted) throw new TransportError('aborted');
      if (done) return;
      yield value;
    }
  } finally {
    signal?.removeEventListener('abort', release);
    release();
  }
}

export function parseChatStreamData(data: string): ChatStreamPart {
  const part: unknown = JSON.parse(data);
  if (typeof part !== 'object' || part === null || !('type' in part)) {
    throw new TypeError('not a part of a chat stream');
  }
  return part as ChatStreamPart;
}

async function* readEvents(response: Response, signal?: AbortSignal): AsyncGenerator<ChatStreamEvent, void> {
  const parser = createSseParser();
  try {
    for await (const chunk of bodyChunks(response, signal)) {
      for (const { data } of parser.feed(chunk)) {
        if (data === TERMINATOR) {
          yield { kind: 'done' };
          return;
        }
        if (data) yield { kind: 'part', part: parseChatStreamData(data) };
      }
    }
    throw new TransportError('network', { message: 'the stream ended before the reply did' });
  } catch (error) {
    yield signal?.aborted ? { kind: 'aborted' } : { kind: 'transport-error', error };
  }
}

/**
 * A 4xx is a refusal for good, also one made on the device in the server's name. After a 5xx, or without an answer,
 * nobody knows how far the server has got.
 */
function asHandshakeError(error: unknown): unknown {
  const status = isApiError(error) || isTransportError(error) ? error.status : null;
  return status !== null && status >= 400 && status < 500 ? new StreamHandshakeError(status, error) : error;
}

export function createChatStreamTransport({
  request,
}: {
  request: GuardedStreamRequest;
}): ChatStreamTransport {
  return {
    async open({ operationId, path, body, signal }) {
      const response = await request({
        operationId,
        path,
        method: 'POST',
        headers: { Accept: 'text/event-stream', 'Content-Type': 'application/json' },
        body: JSON.stringify(body),
        signal,
      }).catch((error: unknown) => {
        throw asHandshakeError(error);
      });

      const version = response.headers.get(UI_MESSAGE_STREAM_HEADER) ?? UI_MESSAGE_STREAM_VERSION;
      const isStream = response.headers.get('content-type')?.includes('text/event-stream');
      if (!isStream || version !== UI_MESSAGE_STREAM_VERSION) {
        response.body?.cancel().catch(() => {});
        throw new TransportError('unknown', { status: response.status, operationId });
      }
      return { events: readEvents(response, signal) };
    },
  };
}
