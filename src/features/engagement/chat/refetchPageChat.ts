import { refetchUserRecords } from '@/core/userRecords';

/** Refetches the questions about pages, and the credit balance. */
export const refetchPageChat = (userId: string): Promise<unknown> =>
  refetchUserRecords(
    userId,
    'listPageChatConversations',
    'listPageChatConversationMessages',
    'getCreditBalance',
  );
