import { deselectNotes, noteSelectionStore, toggleNote, updateSelection } from '../noteSelectionStore';
import { findDeletedNotes } from './findDeletedNotes';

test.each([
  ['deleted between others', 'abc', 'ac', false, 'b'],
  ['pushed out by new notes, not deleted', 'abc', 'xab', false, ''],
  ['the last of the whole list', 'abc', 'ab', true, 'c'],
  ['the only note', 'a', '', true, 'a'],
])('a note that is missing in the refetched list: %s', (_, before, now, isWhole, deleted) => {
  expect(findDeletedNotes([...before], [...now], isWhole).join('')).toBe(deleted);
});

test('a selection has the newest versions, in the order of selection', () => {
  const note = (id: string, contentVersion = 1) => ({ id, contentVersion });
  for (const id of ['c', 'a', 'b', 'd']) toggleNote(note(id));
  toggleNote(note('a', 2));
  updateSelection([note('b', 3), note('e', 4)]);
  updateSelection([note('b', 2)]);
  deselectNotes(['d']);
  expect(noteSelectionStore.getState().notes).toEqual([note('c'), note('b', 3)]);
});
