import { rereadUserRecords } from '@/core/cache/rereadUserRecords';
import { services } from '@/core/services';

/** Asks the server what it has of the questions about pages, and what they have cost. */
export const rereadPageChat = (userId: string): Promise<unknown> =>
  rereadUserRecords(
    services().queryClient,
    userId,
    'listPageChatConversations',
    'listPageChatConversationMessages',
    'getCreditBalance',
  );
