import { useMemo } from 'react';
import { useUserPages } from '@/core/serverQueries';
import type { ServerPages } from '@/ui/state';
import { archivedRow, type ChatRow, inboxRow, messagingRow } from './chatRow';
import { goesOn, hasOwnFailure, joinPages } from './joinPages';
import { mergeLanes } from './mergeLanes';

export type ChatListFilter = 'all' | 'human' | 'platform' | 'archived';

/** A list of the server under the name that its failure has. */
interface ChatLane {
  label: string;
  query: ServerPages;
  rows: ChatRow[];
}

function useRows<Item>(
  data: { pages: { items: Item[] }[] } | undefined,
  toRow: (item: Item) => ChatRow,
): ChatRow[] {
  return useMemo(() => data?.pages.flatMap(({ items }) => items.map(toRow)) ?? [], [data, toRow]);
}

/** All that wants attention, out of several lists of which each can fail by itself. */
export function useChatList(filter: ChatListFilter) {
  const direct = useUserPages('listMessagingConversations', { params: { kind: 'peer' }, staleTime: 0 });
  const notices = useUserPages('listInboxThreads', { staleTime: 0 });
  const archived = useUserPages('listMessagingConversations', {
    params: { bucket: 'archived', limit: 50 },
    enabled: filter === 'archived',
    staleTime: 0,
  });
  const lanes: Record<Exclude<ChatListFilter, 'all'>, ChatLane> = {
    human: { label: '私信', query: direct, rows: useRows(direct.data, messagingRow) },
    platform: { label: '通知', query: notices, rows: useRows(notices.data, inboxRow) },
    archived: { label: '归档消息', query: archived, rows: useRows(archived.data, archivedRow) },
  };

  const shown = filter === 'all' ? [lanes.human, lanes.platform] : [lanes[filter]];
  const rows = mergeLanes(shown.map(({ query, rows }) => ({ rows, goesOn: goesOn(query) })));
  const query = joinPages(
    shown.map((lane) => lane.query),
    rows.length > 0,
  );
  const watched = [lanes.human, lanes.platform, ...(filter === 'archived' ? [lanes.archived] : [])];
  return {
    rows,
    query,
    /** The lists that are missing or old beside what is shown. */
    failing: query.data === undefined ? [] : watched.filter((lane) => hasOwnFailure(lane.query)),
  };
}
