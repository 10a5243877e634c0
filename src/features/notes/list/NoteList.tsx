import { useEffect, useMemo, useRef, useState } from 'react';
import { View } from 'react-native';
import { useStore } from 'zustand';
import { inQuotes } from '@/core/inQuotes';
import { useRefetchOnFocus } from '@/shell/useRefetchOnFocus';
import { useScrollToTop } from '@/shell/useScrollToTop';
import { FilterChips } from '@/ui/FilterChips';
import { keyboardDismissMode } from '@/ui/form/keyboardDismissMode';
import type { Search } from '@/ui/form/useSearch';
import { SkeletonCards } from '@/ui/SkeletonCards';
import { ServerList, type ServerListHandle } from '@/ui/state/ServerList';
import { spacing } from '@/ui/theme';
import { noteFailure } from '../noteFailure';
import { clearSelection, noteSelectionStore } from '../noteSelectionStore';
import { NewNote } from './NewNote';
import { NoteCard } from './NoteCard';
import { NOTE_KIND_FILTERS, NOTE_SOURCE_FILTERS, type NotesFilter } from './noteFilters';
import { useNotes } from './useNotes';
import { useSelectionUpdates } from './useSelectionUpdates';

interface NoteListProps {
  userId: string;
  search: Search;
}

export function NoteList({ userId, search }: NoteListProps) {
  const searchText = search.submittedText;
  const [kind, setKind] = useState<NotesFilter['kind']>('all');
  const [source, setSource] = useState<NotesFilter['source']>('all');
  const query = useNotes({ kind, source, searchText });
  const { data } = query;
  const notes = useMemo(() => data?.pages.flatMap(({ items }) => items) ?? [], [data]);
  const selected = useStore(noteSelectionStore, (selection) => selection.notes);
  const isFiltered = kind !== 'all' || source !== 'all';
  const name = `contents/notes/${kind}/${source}/${searchText}`;

  const list = useRef<ServerListHandle>(null);
  useScrollToTop('contents', list);

  // The user may have saved an excerpt on another screen meanwhile.
  useRefetchOnFocus(query);

  useSelectionUpdates({ name, notes, isWhole: !query.hasNextPage, isSearch: searchText !== '' });
  useEffect(() => clearSelection, []);

  return (
    <ServerList
      filterText={searchText}
      ref={list}
      name={name}
      query={query}
      items={notes}
      search={searchText}
      keyExtractor={({ id }) => id}
      extraData={selected}
      renderItem={({ item }) => (
        <NoteCard note={item} isSelected={selected.some(({ id }) => id === item.id)} />
      )}
      // The header scrolls with the notes, so that small phones have room for writing a note.
      ListHeaderComponent={
        <View style={{ gap: spacing[3], paddingBottom: spacing[3] }}>
          {/* The gap keeps the touch areas of the two rows of chips apart. */}
          <View style={{ gap: spacing[5] }}>
            <FilterChips
              options={NOTE_KIND_FILTERS}
              selected={kind}
              onSelect={setKind}
              accessibilityLabel="类型筛选"
            />
            <FilterChips
              options={NOTE_SOURCE_FILTERS}
              selected={source}
              onSelect={setSource}
              accessibilityLabel="来源筛选"
            />
          </View>
          {/* The list keeps the visible rows in place. Further down, the user would not see the new note. */}
          <NewNote userId={userId} onSend={() => list.current?.scrollToTop({ animated: false })} />
        </View>
      }
      endLabel={search.isTyping ? undefined : `已显示全部 ${notes.length} 条`}
      gap={spacing[3]}
      keyboardDismissMode={keyboardDismissMode}
      loading={<SkeletonCards height={72} />}
      failed={noteFailure}
      empty={{
        title: searchText
          ? `没有匹配${inQuotes(searchText)}的摘录`
          : isFiltered
            ? '没有符合筛选条件的摘录'
            : '划选任何正文即可存为摘录',
        hint: searchText ? '换个关键词试试。' : isFiltered ? '换个筛选条件试试。' : undefined,
      }}
    />
  );
}
