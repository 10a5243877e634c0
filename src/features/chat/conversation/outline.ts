import { hasNeverLeft } from '@/core/operations';
import { type ChatSendState, sendAssembledText } from '@/core/streams/chatSend';

/** What there is to know of a reply beside its text, which changes all the time: only its own row reads that. */
export const outlineOf = (state: ChatSendState) => ({
  status: state.status,
  errorStatus: state.errorStatus,
  hasNeverLeft: hasNeverLeft(state.lineError),
  replyId: state.stream.messageId,
  hasText: sendAssembledText(state) !== '',
  errorText: state.stream.errorText,
  refusalText: state.stream.refusal?.refusalText ?? null,
  fallback: state.stream.modelFallback,
  credits: state.stream.credit?.credits ?? null,
});
export type Outline = ReturnType<typeof outlineOf>;
