export interface ModelFallback {
  requestedModel: string;
  actualModel: string;
}

export interface ChatCredit {
  credits: number;
  /** The server may still change the number of credits. */
  pending: boolean;
}

export interface GatewayRefusal {
  refusalText: string;
}

export type RagSource = Record<string, unknown>;

/** Some servers send IDs as numbers. In the records they are strings. */
type SentId = string | number | null | undefined;

export type ChatStreamPart =
  | {
      type: 'start';
      messageId?: SentId;
      messageMetadata?: { conversationId?: SentId; modelUsed?: string };
    }
  | { type: 'text-start'; id: string }
  /** Some servers send parts without a `delta`. They add no text. */
  | { type: 'text-delta'; id: string; delta?: string }
  | { type: 'text-end'; id?: string }
  | { type: 'finish' }
  | { type: 'error'; errorText: string; errorCode?: string }
  | { type: 'data-gateway-refusal'; data: GatewayRefusal }
  | { type: 'data-credit'; data: ChatCredit }
  | { type: 'data-model-fallback'; data: ModelFallback }
  | { type: 'data-rag-sources'; data: RagSource[] };

export type ChatStreamEvent =
  | { kind: 'part'; part: ChatStreamPart }
  | { kind: 'done' }
  | { kind: 'aborted' }
  /** The connection broke. The server may have finished the reply. */
  | { kind: 'transport-error'; error: unknown };

export interface ChatStreamState {
  status: 'idle' | 'streaming' | 'done' | 'refused' | 'error' | 'aborted' | 'uncertain';
  messageId: string | null;
  conversationId: string | null;
  modelUsed: string | null;
  texts: Readonly<Record<string, string>>;
  /** The IDs of `texts`, in the order of their first appearance. */
  textOrder: readonly string[];
  errorText: string | null;
  errorCode: string | null;
  refusal: GatewayRefusal | null;
  credit: ChatCredit | null;
  modelFallback: ModelFallback | null;
  ragSources: readonly RagSource[];
  frames: number;
}

export const initialChatStreamState: ChatStreamState = {
  status: 'idle',
  messageId: null,
  conversationId: null,
  modelUsed: null,
  texts: {},
  textOrder: [],
  errorText: null,
  errorCode: null,
  refusal: null,
  credit: null,
  modelFallback: null,
  ragSources: [],
  frames: 0,
};

function appendText(state: ChatStreamState, id: string, delta = ''): ChatStreamState {
  const text = state.texts[id];
  return {
    ...state,
    status: 'streaming',
    texts: { ...state.texts, [id]: (text ?? '') + delta },
    textOrder: text === undefined ? [...state.textOrder, id] : state.textOrder,
  };
}

const idOf = (sent: SentId): string | null => (sent == null ? null : String(sent));

export function reducePart(previous: ChatStreamState, part: ChatStreamPart): ChatStreamState {
  const state = { ...previous, frames: previous.frames + 1 };
  switch (part.type) {
    case 'start':
      return {
        ...state,
        status: 'streaming',
        messageId: idOf(part.messageId) ?? state.messageId,
        conversationId: idOf(part.messageMetadata?.conversationId) ?? state.conversationId,
        modelUsed: part.messageMetadata?.modelUsed ?? state.modelUsed,
      };
    case 'text-start':
      return appendText(state, part.id);
    case 'text-delta':
      return appendText(state, part.id, part.delta);
    case 'finish':
      return { ...state, status: state.status === 'refused' ? 'refused' : 'done' };
    case 'error':
      return {
        ...state,
        status: 'error',
        errorText: part.errorText,
        errorCode: part.errorCode ?? null,
      };
    case 'data-gateway-refusal':
      return { ...state, status: 'refused', refusal: part.data };
    case 'data-credit':
      return { ...state, credit: { credits: part.data.credits, pending: part.data.pending } };
    case 'data-model-fallback':
      return { ...state, modelFallback: part.data };
    case 'data-rag-sources':
      return { ...state, ragSources: part.data };
    default:
      return state;
  }
}

export function reduceEvent(state: ChatStreamState, event: ChatStreamEvent): ChatStreamState {
  switch (event.kind) {
    case 'part':
      return reducePart(state, event.part);
    case 'done':
      if (state.status !== 'streaming' && state.status !== 'idle') return state;
      return { ...state, status: state.refusal ? 'refused' : 'done' };
    case 'aborted':
      return { ...state, status: 'aborted' };
    case 'transport-error':
      return state.status === 'done' ? state : { ...state, status: 'uncertain' };
  }
}

export const assembledText = ({ texts, textOrder }: ChatStreamState): string =>
  textOrder.map((id) => texts[id] ?? '').join('');
