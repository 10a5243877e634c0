import { HttpProblem } from './problems';

/** The page after the item whose ID is the cursor, or the first page. */
export function pageAfter<Item>(
  items: readonly Item[],
  idOf: (item: Item) => string,
  { cursor, length }: { cursor: string | null; length: number },
): { page: Item[]; nextCursor: string | null } {
  const index = cursor === null ? -1 : items.findIndex((item) => idOf(item) === cursor);
  if (cursor !== null && index < 0) throw new HttpProblem(422, 'INVALID_CURSOR');
  const page = items.slice(index + 1, index + 1 + length);
  const last = page.at(-1);
  return { page, nextCursor: last && last !== items.at(-1) ? idOf(last) : null };
}
