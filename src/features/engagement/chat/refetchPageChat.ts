import { refetchUserRecords } from '@/core/userRecords';

/** Asks the server what it has of the questions about pages, and what they have cost. */
export const refetchPageChat = (userId: string): Promise<unknown> =>
  refetchUserRecords(
    userId,
    'listPageChatConversations',
    'listPageChatConversationMessages',
    'getCreditBalance',
  );
