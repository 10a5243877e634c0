import { startPhone } from '@/testing/phone';
import { renderHook } from '@/testing/renderHook';
import type { NotesFilter } from './noteFilters';
import { useNotes } from './useNotes';

test.each<[Partial<NotesFilter>, string[]]>([
  [{}, ['听雨：杂念不用扫干净', '手记', '听雨选茶', '留白', '活动通知']],
  [{ kind: 'manual_note' }, ['手记']],
  [{ source: 'page' }, ['听雨：杂念不用扫干净', '听雨选茶', '留白']],
])('a search among the notes with %j only finds such notes', async (filter, titles) => {
  await startPhone({ user: 'lin' });
  const list = await renderHook(useNotes, { kind: 'all', source: 'all', searchText: '雨', ...filter });
  const { data } = await list.until(({ isSuccess }) => isSuccess);
  const found = data?.pages.flatMap(({ items }) => items.map(({ source }) => source.title));
  expect([...new Set(found)]).toEqual(titles);
});
