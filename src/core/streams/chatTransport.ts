import { isApiError, isTransportError, TransportError } from '@/core/contract/callErrors';
import type { OperationId } from '@/core/contract/registry';
import { type Line, openConnection, type SilenceLimits } from '@/core/operations/connection';
import type { ChatStreamEvent, ChatStreamPart } from './chatStream';
import { createSseParser, type SseFrame } from './sseParser';
import { type GuardedStreamRequest, REPLY_PATIENCE } from './streamRequest';

export const CHAT_STREAM_OPERATIONS = [
  'sendMessage',
  'sendPageChatMessage',
  'sendStudyConversationMessage',
] as const satisfies OperationId[];

/** Names the form of the parts in a streamed reply; a server that sends another form says so here. */
export const UI_MESSAGE_STREAM_HEADER = 'X-UI-Message-Stream';
export const UI_MESSAGE_STREAM_VERSION = 'v1';

/** With this data some servers end a whole reply. */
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

export function parseChatStreamData(data: string): ChatStreamPart {
  const part: unknown = JSON.parse(data);
  if (typeof part !== 'object' || part === null || !('type' in part)) {
    throw new TypeError('not a part of a chat stream');
  }
  return part as ChatStreamPart;
}

/** What a reply without a word can end with. */
const ENDINGS = ['finish', 'error', 'data-gateway-refusal'];

/**
 * What still belongs to a finished reply, such as its price, follows soon. Until then no other question can
 * be asked.
 */
const PATIENCE_AFTER_FINISH: SilenceLimits = { ms: 10_000, onNewNetworkMs: 0 };

async function* readEvents(
  response: Response,
  line: Line,
  patience: SilenceLimits,
  signal?: AbortSignal,
): AsyncGenerator<ChatStreamEvent, void> {
  const parser = createSseParser();
  let saysSomething = false;
  const read = ({ data }: SseFrame): ChatStreamEvent | null => {
    if (data === TERMINATOR) return { kind: 'done' };
    if (!data) return null;
    const part = parseChatStreamData(data);
    saysSomething ||= part.type === 'text-delta' ? Boolean(part.delta) : ENDINGS.includes(part.type);
    if (part.type === 'finish') Object.assign(patience, PATIENCE_AFTER_FINISH);
    return { kind: 'part', part };
  };
  try {
    for await (const chunk of line.pieces(response)) {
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
    if (!saysSomething)
      throw new TransportError('network', { message: 'the reply has ended without a word' });
    yield { kind: 'done' };
  } catch (error) {
    yield signal?.aborted ? { kind: 'aborted' } : { kind: 'transport-error', error };
  } finally {
    line.hangUp();
    line.close();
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
      const patience = { ...REPLY_PATIENCE };
      const line = openConnection(signal, patience);
      const answer = request({
        operationId,
        path,
        method: 'POST',
        headers: { Accept: 'text/event-stream', 'Content-Type': 'application/json' },
        body: JSON.stringify(body),
        signal: line.signal,
      });
      const response = await line.next(answer, { operationId }).catch((error: unknown) => {
        line.close();
        throw asHandshakeError(error);
      });

      const version = response.headers.get(UI_MESSAGE_STREAM_HEADER) ?? UI_MESSAGE_STREAM_VERSION;
      const isStream = response.headers.get('content-type')?.includes('text/event-stream');
      if (!isStream || version !== UI_MESSAGE_STREAM_VERSION) {
        line.hangUp();
        line.close();
        throw new TransportError('unknown', { status: response.status, operationId });
      }
      return { events: readEvents(response, line, patience, signal) };
    },
  };
}
