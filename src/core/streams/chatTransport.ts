import { isApiError, isTransportError, TransportError } from '@/core/contract/callErrors';
import type { OperationId } from '@/core/contract/registry';
import { type Connection, openConnection, type SilenceLimits } from '@/core/operations/connection';
import type { ChatStreamEvent, ChatStreamPart } from './chatStream';
import { createSseParser, type SseFrame } from './sseParser';
import { type GuardedStreamRequest, REPLY_SILENCE_LIMITS } from './streamRequest';

export const CHAT_STREAM_OPERATIONS = [
  'sendMessage',
  'sendPageChatMessage',
  'sendStudyConversationMessage',
] as const satisfies OperationId[];

/** The response header with the version of the stream's format. Without the header, the version is v1. */
export const UI_MESSAGE_STREAM_HEADER = 'X-UI-Message-Stream';
export const UI_MESSAGE_STREAM_VERSION = 'v1';

/** Some servers send this as the last event of a complete reply. */
const TERMINATOR = '[DONE]';

/** The server rejected the question before anything was started or charged. */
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

export function parseChatStreamData(data: string): ChatStreamPart {
  const part: unknown = JSON.parse(data);
  if (typeof part !== 'object' || part === null || !('type' in part)) {
    throw new TypeError('not a part of a chat stream');
  }
  return part as ChatStreamPart;
}

/** Parts with which a reply may end although it has no text. */
const ENDINGS = ['finish', 'error', 'data-gateway-refusal'];

/**
 * After "finish" only details follow, such as the price. The limits are short, because the user cannot ask the next
 * question before the stream has ended.
 */
const LIMITS_AFTER_FINISH: SilenceLimits = { ms: 10_000, onNewNetworkMs: 0 };

async function* readEvents(
  response: Response,
  connection: Connection,
  signal?: AbortSignal,
): AsyncGenerator<ChatStreamEvent, void> {
  const parser = createSseParser();
  let hasContent = false;
  const read = ({ data }: SseFrame): ChatStreamEvent | null => {
    if (data === TERMINATOR) return { kind: 'done' };
    if (!data) return null;
    const part = parseChatStreamData(data);
    hasContent ||= part.type === 'text-delta' ? Boolean(part.delta) : ENDINGS.includes(part.type);
    if (part.type === 'finish') connection.setLimits(LIMITS_AFTER_FINISH);
    return { kind: 'part', part };
  };
  try {
    for await (const chunk of connection.chunks(response)) {
      for (const frame of parser.feed(chunk)) {
        const event = read(frame);
        if (event) yield event;
        if (event?.kind === 'done') return;
      }
    }
    for (const frame of parser.flush()) {
      const event = read(frame);
      if (event) yield event;
    }
    if (!hasContent) throw new TransportError('network', { message: 'the reply has ended without a word' });
    yield { kind: 'done' };
  } catch (error) {
    yield signal?.aborted ? { kind: 'aborted' } : { kind: 'transport-error', error };
  } finally {
    connection.abort();
    connection.close();
  }
}

/**
 * A 4xx is a definite rejection, also if `checkRequest` has thrown it. After a 5xx, or without a response, the server
 * may have started the reply.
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
      const connection = openConnection(signal, REPLY_SILENCE_LIMITS);
      const pendingResponse = request({
        operationId,
        path,
        method: 'POST',
        headers: { Accept: 'text/event-stream', 'Content-Type': 'application/json' },
        body: JSON.stringify(body),
        signal: connection.signal,
      });
      const response = await connection.waitFor(pendingResponse, { operationId }).catch((error: unknown) => {
        connection.close();
        throw asHandshakeError(error);
      });

      const version = response.headers.get(UI_MESSAGE_STREAM_HEADER) ?? UI_MESSAGE_STREAM_VERSION;
      const isStream = response.headers.get('content-type')?.includes('text/event-stream');
      if (!isStream || version !== UI_MESSAGE_STREAM_VERSION) {
        connection.abort();
        connection.close();
        throw new TransportError('unknown', { status: response.status, operationId });
      }
      return { events: readEvents(response, connection, signal) };
    },
  };
}
