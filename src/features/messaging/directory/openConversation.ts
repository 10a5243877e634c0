import { screenHref } from '@/core/navigation/screenHref';
import { returnTo } from '@/shell/returnTo';

/** Opens a conversation in place of the current page, so that the back button skips that page. */
export const openConversation = (conversationRef: string): void =>
  returnTo(screenHref('MSG_CONVERSATION', { conversationRef }), { inPlace: true });
