import { useUserPages } from '@/core/serverQueries';
import type { NotesFilter } from './noteFilters';

const chosen = <Value>(value: Value | 'all') => (value === 'all' ? undefined : (value as Value));
const chosenList = <Value>(value: Value | 'all') => (value === 'all' ? undefined : [value as Value]);

/** The notes that match the filter, newest first. */
export function useNotes({ kind, source, words }: NotesFilter) {
  const list = useUserPages('listNotes', {
    params: { sort: 'newest', kinds: chosen(kind), sourceTypes: chosen(source) },
    enabled: !words,
  });
  const search = useUserPages('searchNotes', {
    body: {
      query: words,
      limit: 20,
      sort: 'newest',
      kinds: chosenList(kind),
      sourceTypes: chosenList(source),
    },
    enabled: !!words,
  });
  return words ? search : list;
}
