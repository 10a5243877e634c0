import { assignRows, pageInView, type Rows } from './feedPages';

test.each([
  [0, 0],
  [250, 0],
  [300, null],
  [430, 1],
  [1399, 2],
  [2100, null],
])('scrolled by %d of pages that are 700 high, page %s is in view', (offset, page) => {
  expect(pageInView(offset, 700, 3)).toBe(page);
});

test('a video keeps its row wherever it moves, and four rows are enough for a long way', () => {
  let rows: Rows = assignRows([], [1, 2, 3]);
  expect(rows).toEqual([1, 2, 3]);
  for (let shown = 2; shown < 50; shown += 1) {
    const drawn = [shown - 1, shown, shown + 1, shown + 2];
    const next = assignRows(rows, drawn);
    for (const key of drawn) if (rows.includes(key)) expect(next.indexOf(key)).toBe(rows.indexOf(key));
    expect([...next].sort()).toEqual([...drawn].sort());
    rows = next;
  }
  expect(assignRows(rows, [51, 50, 49, 48])).toBe(rows);
});
