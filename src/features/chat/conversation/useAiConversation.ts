import { useMemo } from 'react';
import { queryKeys } from '@/core/cache/queryKeys';
import { callServer } from '@/core/callServer';
import { userQuery, useUserQuery } from '@/core/serverQueries';
import { services } from '@/core/services';
import { useThread } from '@/shell/conversation';

type NewestFirst<Message> = { items: Message[]; nextCursor: string | null };
const oldestFirst = <Message>({ items, nextCursor }: NewestFirst<Message>) => ({
  items: items.toReversed(),
  nextCursor,
});

/** What the server knows of a conversation. It is read anew at each opening. */
export function useAiConversation(userId: string, conversationId: string) {
  const params = { conversationId };
  const record = useUserQuery('getConversation', { params, staleTime: 0 });
  const newest = useUserQuery('listMessages', { params, staleTime: 0 });
  const page = useMemo(() => newest.data && oldestFirst(newest.data), [newest.data]);
  const thread = useThread(page, async (cursor) =>
    oldestFirst(await callServer('listMessages', { params: { conversationId, cursor } })),
  );

  const queries = {
    record: userQuery(userId, 'getConversation', params).queryKey,
    messages: userQuery(userId, 'listMessages', params).queryKey,
    list: queryKeys.userPrefix(userId, 'listConversations'),
    balance: queryKeys.userPrefix(userId, 'getCreditBalance'),
  };
  /** A reading that is under way began too early, and is begun anew. */
  const reread = (...names: (keyof typeof queries)[]) =>
    Promise.all(names.map((name) => services().queryClient.invalidateQueries({ queryKey: queries[name] })));

  return { record, newest, ...thread, reread };
}

export type AiConversationState = ReturnType<typeof useAiConversation>;
