import type {
  InfiniteData,
  Query,
  QueryClient,
  QueryFunction,
  QueryFunctionContext,
  QueryKey,
} from '@tanstack/react-query';
import { isApiError } from '@/core/operations';

// How a list is read again whose pages were loaded one by one. News cost its first page and what is in sight, however
// much has been loaded. Rows further down are read again when somebody comes to them.

interface Page {
  items: readonly object[];
}

/** A page as it was read, or what is left of it. */
export interface Part {
  /** What the server was asked for it with. */
  param: unknown;
  page: Page;
  /** There is news of the list that it does not know. */
  isOld: boolean;
  /** Rows that nobody has read may stand between it and the page above. */
  isBehindGap?: boolean;
}

interface ListData extends InfiniteData<Page> {
  states?: Pick<Part, 'isOld' | 'isBehindGap'>[];
}

/** What to ask for behind these pages; nothing at the end of the list. */
type NextParam = (parts: readonly Part[]) => unknown;

interface Names {
  id?: unknown;
  ref?: unknown;
  slug?: unknown;
  message?: Names;
}

function idOf(row: Names): string {
  const { id, ref, slug, message } = row;
  return message ? idOf(message) : String(id ?? ref ?? slug);
}

/** The key of a row may name its kind first: "ai:7". */
const idIn = (key: string) => key.slice(key.lastIndexOf(':') + 1);

/**
 * Takes rows out of their pages. The address of a next page may be gone with the last row before it, so the two are one
 * page from then on.
 */
function without(parts: readonly Part[], ids: ReadonlySet<string>): Part[] {
  const left: Part[] = [];
  let isBroken = false;
  for (const part of parts) {
    const { page } = part;
    const items = page.items.filter((row) => !ids.has(idOf(row)));
    const last = isBroken ? left.pop() : undefined;
    left.push(
      last
        ? { ...last, page: { ...page, items: [...last.page.items, ...items] }, isOld: true }
        : { ...part, page: items.length < page.items.length ? { ...page, items } : page },
    );
    isBroken = items.at(-1) !== page.items.at(-1);
  }
  return left;
}

/**
 * Puts a page in the place of the one at `index`. It may begin and end elsewhere than that one did: what it
 * reaches over and does not have is gone, and what it does not reach any more follows it.
 */
export function renew(parts: readonly Part[], index: number, page: Page, nextParam: NextParam): Part[] {
  const above = parts.slice(0, index);
  const below = parts.slice(index);
  const before = above.at(-1);
  const ids = page.items.map(idOf);
  const read = new Set(ids);
  const shown = new Set(above.flatMap((part) => (part.isOld ? [] : part.page.items.map(idOf))));
  const items = page.items.filter((row) => !shown.has(idOf(row)));
  const own: Part = { param: parts[index]?.param, page: { ...page, items }, isOld: false };

  // A row from much further down has moved up, and says nothing about where the page ends.
  const known = below.flatMap((part) => part.page.items).slice(0, 2 * ids.length);
  const places = ids.map((id) => known.findIndex((row) => idOf(row) === id));
  const lastKnown = places.findLastIndex((place) => place >= 0);
  if (before?.isOld && lastKnown >= 0) {
    // Numbered pages shift: these rows may have moved to the page above, which will tell.
    const first = known.findIndex((row) => read.has(idOf(row)));
    const moved = [...before.page.items, ...known.slice(0, first)];
    above[index - 1] = { ...before, page: { ...before.page, items: moved } };
  }
  const kept = [...without(above, read), own];
  const param = nextParam([...above, { ...own, page }]);
  if (param == null) return kept;

  const follows = before && !before.isOld && !below[0]?.isBehindGap;
  let covered = lastKnown >= 0 ? (places[lastKnown] ?? 0) + 1 : follows ? known.length : 0;
  const rest = below.flatMap((part) => {
    const left = part.page.items.slice(covered);
    covered = Math.max(0, covered - part.page.items.length);
    return left.length > 0 ? [{ ...part, page: { ...part.page, items: left } }] : [];
  });
  const [next, ...others] = without(rest, read);
  // The page has gone on beyond what was loaded.
  const beyond = lastKnown >= 0 ? ids.length - 1 - lastKnown : 0;
  if (!next || (others.length === 0 && next.page.items.length <= beyond)) return kept;
  const isBehindGap = !follows && lastKnown < ids.length - 1;
  return [...kept, { ...next, param, isOld: next.isOld || next.param !== param, isBehindGap }, ...others];
}

const partsOf = ({ pages, pageParams, states = [] }: ListData): Part[] =>
  pages.map((page, index) => ({ isOld: false, ...states[index], page, param: pageParams[index] }));

const dataOf = (parts: readonly Part[]): ListData => ({
  pages: parts.map(({ page }) => page),
  pageParams: parts.map(({ param }) => param),
  states: parts.map(({ isOld, isBehindGap }) => ({ isOld, isBehindGap })),
});

/** Where a page began may be gone by now. */
const isPlaceGone = (error: unknown) => isApiError(error) && [400, 404, 410, 422].includes(error.status);

/** What a reading is for: one more page, what somebody sees, or otherwise the news. */
interface Purpose {
  fetchMore?: { direction: 'forward' | 'backward' };
  /** Only what has these rows is wanted. */
  seen?: ReadonlySet<string>;
}

const hasSeen = (page: Page | undefined, seen: ReadonlySet<string>) =>
  page?.items.some((row) => seen.has(idOf(row))) ?? false;

interface ListOptions {
  queryFn: QueryFunction<Page, QueryKey, unknown>;
  getNextPageParam: (last: Page, pages: Page[], param: unknown, params: unknown[]) => unknown;
}

async function readAgain(data: ListData, context: QueryFunctionContext, query: Query): Promise<ListData> {
  const { queryFn, getNextPageParam } = query.options as unknown as ListOptions;
  const { fetchMore, seen } = (query.state.fetchMeta ?? {}) as Purpose;
  const read = (pageParam: unknown) => queryFn({ ...context, pageParam, direction: 'forward' });
  const nextParam: NextParam = (parts) => {
    const { pages, pageParams } = dataOf(parts);
    return getNextPageParam(pages.at(-1) as Page, pages, pageParams.at(-1), pageParams);
  };

  async function readPart(parts: readonly Part[], index: number): Promise<Part[]> {
    try {
      return renew(parts, index, await read(parts[index]?.param), nextParam);
    } catch (error) {
      if (index === 0 || !isPlaceGone(error)) throw error;
      return readPart(parts, index - 1);
    }
  }

  async function readNext(parts: readonly Part[]): Promise<Part[]> {
    const param = nextParam(parts);
    if (param == null) return [...parts];
    const next = { param, page: { items: [] }, isOld: true };
    return renew([...parts, next], parts.length, await read(param), nextParam);
  }

  const parts = partsOf(data);
  const last = parts.length - 1;
  /** Some servers end a list with an empty page. Without it, the list would seem to go on. */
  const end = last > 0 && parts[last]?.page.items.length === 0 ? parts[last] : undefined;
  if (fetchMore) {
    // What follows an old page depends on where that one ends by now.
    if (parts[last]?.isOld) {
      const renewed = await readPart(parts, last);
      return dataOf(renewed.at(-1)?.isOld ? renewed : await readNext(renewed));
    }
    const more = readNext(parts).catch(async (error) => {
      if (!isPlaceGone(error)) throw error;
      return readNext(await readPart(parts, last));
    });
    return dataOf(await more);
  }
  if (seen) {
    const index = parts.findIndex(({ isOld, page }) => isOld && hasSeen(page, seen));
    if (index < 0) return data;
    const renewed = await readPart(parts, index);
    return dataOf(end && nextParam(renewed) === end.param ? [...renewed, end] : renewed);
  }
  const old = parts.map((part) => ({ ...part, isOld: true }));
  const renewed = await readPart(old, 0);
  if (!end) return dataOf(renewed);
  const whole = readNext(renewed).catch((error) => {
    if (!isPlaceGone(error)) throw error;
    return renewed;
  });
  return dataOf(await whole);
}

async function readList(
  readFirst: (context: QueryFunctionContext) => Promise<ListData>,
  context: QueryFunctionContext,
  query: Query,
): Promise<ListData> {
  const { fetchMeta } = query.state;
  const before = query.state.data as ListData | undefined;
  const isBackward = fetchMeta?.fetchMore?.direction === 'backward';
  let data: ListData;
  if (!before?.pages.length) data = await readFirst(context);
  else if (isBackward)
    data = { ...(await readFirst(context)), states: [{ isOld: false }, ...(before.states ?? [])] };
  else data = await readAgain(before, context, query);
  // Whoever left while it was under way finds it when they come back.
  if (context.signal.aborted && query.state.data === before) query.setData(data);
  return data;
}

/** For the options of every list that goes on page by page. */
export const pagedListOptions = { persister: readList as never };

/** The first row behind a place where rows may be missing that nobody has read. */
export function firstRowAfterGap(data: object | undefined): string | undefined {
  const { pages = [], states = [] } = (data ?? {}) as Partial<ListData>;
  const [row] = pages[states.findIndex(({ isBehindGap }) => isBehindGap)]?.items ?? [];
  return row && idOf(row);
}

/** Reads again what has grown old in the lists on the screen, as far as these rows stand in it. */
export function refetchRows(queryClient: QueryClient, keys: readonly string[]): void {
  const seen = new Set(keys.map(idIn));
  for (const query of queryClient.getQueryCache().findAll({ type: 'active', fetchStatus: 'idle' })) {
    const { data, status } = query.state as { data?: ListData; status: string };
    // After a failure, whoever tries again begins with the first page.
    if (
      status === 'error' ||
      !data?.states?.some(({ isOld }, index) => isOld && hasSeen(data.pages[index], seen))
    )
      continue;
    const meta: Purpose = { seen };
    query.fetch(undefined, { meta }).catch(() => {});
  }
}
