import { leaveSelection, noteSelectionStore, toggleNote, updateSelection } from '../noteSelectionStore';
import { findDeletedNotes } from './findDeletedNotes';

test.each([
  ['deleted between others', 'abc', 'ac', false, 'b'],
  ['pushed out by new ones', 'abc', 'xab', false, ''],
  ['the last of all', 'abc', 'ab', true, 'c'],
  ['the only one', 'a', '', true, 'a'],
])('a note that is missing since the last reading: %s', (_, before, now, isWhole, gone) => {
  expect(findDeletedNotes([...before], [...now], isWhole).join('')).toBe(gone);
});

test('a selection has the newest versions, in the order in which the notes were chosen', () => {
  const note = (id: string, contentVersion = 1) => ({ id, contentVersion });
  for (const id of ['c', 'a', 'b', 'd']) toggleNote(note(id));
  toggleNote(note('a', 2));
  updateSelection([note('b', 3), note('e', 4)]);
  updateSelection([note('b', 2)]);
  leaveSelection(['d']);
  expect(noteSelectionStore.getState().notes).toEqual([note('c'), note('b', 3)]);
});
