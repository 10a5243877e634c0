import type { InfiniteData } from '@tanstack/react-query';
import { queryKeys } from '@/core/cache/queryKeys';
import type { Answer } from '@/core/contract/serverOperations';
import { userQuery } from '@/core/serverQueries';
import { services } from '@/core/services';
import { leaveSelection } from './noteSelectionStore';

type Pages = InfiniteData<Answer<'listNotes'>>;

/** A deleted note is gone from the screen at once, and not only when its lists have been read again. */
export function dropNote(userId: string, id: string): void {
  const { queryClient } = services();
  leaveSelection([id]);
  queryClient.removeQueries({ queryKey: userQuery(userId, 'getNote', { id }).queryKey });
  for (const operationId of ['listNotes', 'searchNotes'] as const) {
    const [scope] = queryKeys.user(userId, operationId);
    queryClient.setQueriesData<Pages>(
      { queryKey: queryKeys.prefix(scope, operationId) },
      (data) =>
        data && {
          ...data,
          pages: data.pages.map((page) => ({ ...page, items: page.items.filter((note) => note.id !== id) })),
        },
    );
  }
}
