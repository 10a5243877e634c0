import { useMemo } from 'react';
import { useUserPages } from '@/core/serverQueries';
import { useFlag } from '@/core/services';
import { useDeepResearchAccess } from '@/features/chat/models';
import { useResearchJobs } from '@/features/chat/research/useResearchJobs';
import type { ServerPages } from '@/ui/state';
import { aiRow, archivedRow, type ChatRow, inboxRow, messagingRow, researchRow } from './chatRow';
import { goesOn, hasAnswered, hasOwnFailure, joinPages } from './joinPages';
import { mergeLists } from './mergeLists';
import { useFirstPicture } from './useFirstPicture';

export type ChatListFilter = 'all' | 'ai' | 'human' | 'platform' | 'archived';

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

/**
 * All that wants attention, out of several lists of which each can fail by itself. No event tells of the assistant's
 * lists, so they are read again whenever the screen is back in front.
 */
export function useChatList(filter: ChatListFilter, focused: boolean) {
  const hasAssistant = useFlag('ai_features');
  const { available: hasResearch, isLoading: isResearchOpen } = useDeepResearchAccess();
  const talks = useUserPages('listConversations', { enabled: hasAssistant && focused, staleTime: 0 });
  const direct = useUserPages('listMessagingConversations', { params: { kind: 'peer' }, staleTime: 0 });
  const notices = useUserPages('listInboxThreads', { staleTime: 0 });
  const jobs = useResearchJobs({ enabled: hasResearch && focused });
  const archived = useUserPages('listMessagingConversations', {
    params: { bucket: 'archived', limit: 50 },
    enabled: filter === 'archived',
    staleTime: 0,
  });
  const ai: ChatLane = { label: '助理会话', query: talks, rows: useRows(talks.data, aiRow) };
  const human: ChatLane = { label: '私信', query: direct, rows: useRows(direct.data, messagingRow) };
  const platform: ChatLane = { label: '通知', query: notices, rows: useRows(notices.data, inboxRow) };
  const research: ChatLane = { label: '深度研究', query: jobs, rows: useRows(jobs.data, researchRow) };
  const old: ChatLane = { label: '归档消息', query: archived, rows: useRows(archived.data, archivedRow) };

  // Of those with the same time, the first stand first.
  const all = [...(hasAssistant ? [ai] : []), human, platform, ...(hasResearch ? [research] : [])];
  const shown = { all, ai: [ai], human: [human], platform: [platform], archived: [old] }[filter];
  const known = mergeLists(shown.map(({ query, rows }) => ({ rows, goesOn: goesOn(query) })));
  const isShown = useFirstPicture({
    isComplete: !isResearchOpen && shown.every((lane) => hasAnswered(lane.query)),
    hasRows: known.length > 0,
  });
  const rows = isShown ? known : NO_ROWS;
  const query = joinPages(
    shown.map((lane) => lane.query),
    rows.length > 0,
  );
  const watched = filter === 'archived' ? [...all, old] : all;
  return {
    rows,
    query,
    /** The lists that are missing or old beside what is shown. */
    failing: query.data === undefined ? [] : watched.filter((lane) => hasOwnFailure(lane.query)),
  };
}

const NO_ROWS: ChatRow[] = [];
