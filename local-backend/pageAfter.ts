import { HttpProblem } from './problems';

/** The page after the item whose ID is the cursor, or the first page. */
export function pageAfter<Item>(
  items: readonly Item[],
  nameOf: (item: Item) => string,
  { cursor, length }: { cursor: string | null; length: number },
): { page: Item[]; nextCursor: string | null } {
  const place = cursor === null ? -1 : items.findIndex((item) => nameOf(item) === cursor);
  if (cursor !== null && place < 0) throw new HttpProblem(422, 'INVALID_CURSOR');
  const page = items.slice(place + 1, place + 1 + length);
  const last = page.at(-1);
  return { page, nextCursor: last && last !== items.at(-1) ? nameOf(last) : null };
}
