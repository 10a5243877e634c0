import { createUserSlot } from '@/core/session/userSlot';

export interface SearchTarget {
  conversationRef: string;
  messageId: string;
  /** What was searched for. */
  words: string;
}

/** Hands a message that was found among all conversations on to its own one, which opens at once or not at all. */
export const searchTarget = createUserSlot<SearchTarget>({ timeToLiveMs: 5000 });
