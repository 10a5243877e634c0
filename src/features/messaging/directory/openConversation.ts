import { screenHref } from '@/core/navigation/screenHref';
import { returnTo } from '@/shell/returnTo';

/** Opens a conversation in place of the page in front: the way back leads to where the user came from. */
export const openConversation = (conversationRef: string): void =>
  returnTo(screenHref('MSG_CONVERSATION', { conversationRef }), { inPlace: true });
