import { createUserSlot } from '@/core/session/userSlot';

export interface SearchTarget {
  conversationRef: string;
  messageId: string;
  searchText: string;
}

/** A message that was found in the search of all conversations. Its conversation shows it, if it opens within seconds. */
export const searchTarget = createUserSlot<SearchTarget>({ timeToLiveMs: 5000 });
