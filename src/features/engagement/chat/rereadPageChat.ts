import { rereadUserRecords } from '@/core/userRecords';

/** Asks the server what it has of the questions about pages, and what they have cost. */
export const rereadPageChat = (userId: string): Promise<unknown> =>
  rereadUserRecords(
    userId,
    'listPageChatConversations',
    'listPageChatConversationMessages',
    'getCreditBalance',
  );
