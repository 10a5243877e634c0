import { assignRows, type Column, moveColumn, pageInView, type Rows } from './feedPages';

test.each([
  [0, 0],
  [250, 0],
  [300, null],
  [430, 1],
  [1399, 2],
  [2100, null],
])('at a scroll offset of %d with pages of 700 points, page %s is in view', (offset, page) => {
  expect(pageInView(offset, 700, 3)).toBe(page);
});

test('a video keeps its row when its page moves, and four rows are enough for any number of pages', () => {
  let rows: Rows = assignRows([], [1, 2, 3]);
  expect(rows).toEqual([1, 2, 3]);
  for (let shown = 2; shown < 50; shown += 1) {
    const rendered = [shown - 1, shown, shown + 1, shown + 2];
    const next = assignRows(rows, rendered);
    for (const key of rendered) if (rows.includes(key)) expect(next.indexOf(key)).toBe(rows.indexOf(key));
    expect([...next].sort()).toEqual([...rendered].sort());
    rows = next;
  }
  expect(assignRows(rows, [51, 50, 49, 48])).toBe(rows);
});

test('the shown page keeps its place when pages are added or removed above it', () => {
  const items = (...ids: number[]) => ids.map((id) => ({ id }));
  const at = (shownId: number, shownPage: number, shift: number): Column => ({ shownId, shownPage, shift });
  const start = at(5, 0, 0);
  expect(moveColumn(start, items(5, 4, 3), 0, true)).toBe(start);
  expect(moveColumn(start, items(7, 6, 5, 4, 3), 2, true)).toEqual(at(5, 2, 2));
  // The user has swiped to the next page at the same moment.
  expect(moveColumn(start, items(7, 6, 5, 4, 3), 3, true)).toEqual(at(4, 3, 2));
  expect(moveColumn(at(5, 2, 0), items(3, 4, 5, 6, 7).reverse(), 2, true)).toEqual(at(5, 2, 0));
  expect(moveColumn(at(5, 2, 2), items(5, 6, 7), 0, true)).toEqual(at(5, 0, 0));
  expect(moveColumn(start, items(6, 5, 4), 0, false)).toEqual(at(6, 0, 0));
});
