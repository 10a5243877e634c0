import {
  assembledText,
  type ChatStreamEvent,
  type ChatStreamState,
  initialChatStreamState,
  reduceEvent,
} from './chatStream';

/** One question to an assistant, from the moment it is sent until its reply has ended. */
export interface ChatSendState {
  /**
   * The last five are endings. "refused" is the assistant's own no; "error" a definite failure; "uncertain" says that
   * nobody knows how far the server has got.
   */
  status: 'idle' | 'sending' | 'streaming' | 'done' | 'refused' | 'error' | 'aborted' | 'uncertain';
  /** Null before the first one. */
  pendingText: string | null;
  /** Names the question to the server: sent again under it, it is answered and paid once. */
  clientMessageId: string | null;
  stream: ChatStreamState;
  /** What an earlier attempt at the same question has brought. */
  earlierText: string;
  /** With which the server has refused to begin: nothing was started or charged. */
  errorStatus: number | null;
  /** What the server's refusal says, or what broke the line while the end is uncertain. */
  lineError: unknown;
}

export type ChatSendAction =
  | { type: 'start'; text: string; clientMessageId: string }
  | { type: 'event'; event: ChatStreamEvent }
  | { type: 'failed'; status: number; error?: unknown }
  /** No more will come. */
  | { type: 'settle' };

export const initialSendState: ChatSendState = {
  status: 'idle',
  pendingText: null,
  clientMessageId: null,
  stream: initialChatStreamState,
  earlierText: '',
  errorStatus: null,
  lineError: null,
};

export const isUnderWay = ({ status }: ChatSendState): boolean =>
  status === 'sending' || status === 'streaming';

/** The reply as far as it is known. What has arrived once stays until a further attempt has brought more. */
export function sendAssembledText({ status, stream, earlierText }: ChatSendState): string {
  const text = assembledText(stream);
  return status === 'done' || text.length > earlierText.length ? text : earlierText;
}

export function chatSendReducer(state: ChatSendState, action: ChatSendAction): ChatSendState {
  switch (action.type) {
    case 'start': {
      const { text, clientMessageId } = action;
      const earlierText = clientMessageId === state.clientMessageId ? sendAssembledText(state) : '';
      return { ...initialSendState, status: 'sending', pendingText: text, clientMessageId, earlierText };
    }
    case 'event': {
      // What the assistant has said of its own failure stands, even when the line breaks behind it.
      const isOver = state.status === 'error' || state.status === 'refused';
      if (isOver && action.event.kind === 'transport-error') return state;
      const stream = reduceEvent(state.stream, action.event);
      const lineError = action.event.kind === 'transport-error' ? action.event.error : state.lineError;
      return { ...state, stream, lineError, status: stream.status === 'idle' ? 'sending' : stream.status };
    }
    case 'failed':
      return { ...state, status: 'error', errorStatus: action.status, lineError: action.error };
    case 'settle':
      return isUnderWay(state) ? { ...state, status: 'uncertain' } : state;
  }
}
