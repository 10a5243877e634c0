import type { Work } from '../runInParts';
import type { Paginator } from './createPaginator';
import { pagesBetween } from './paginateReaderBlocks';

/**
 * Finds the places at which the pages between two places start. `known` are starts from an earlier count, which are
 * correct from `knownFrom` on: as soon as a page starts at one of them, the others follow.
 */
export function* findPageStarts(
  paginator: Paginator,
  from: number,
  until: number,
  known: readonly number[] = [],
  knownFrom = 0,
): Work<number[]> {
  const starts: number[] = [];
  let same = 0;
  for (const { start } of pagesBetween(paginator, from, until)) {
    while ((known[same] ?? start) < start) same += 1;
    if (known[same] === start && start >= knownFrom) return starts.concat(known.slice(same));
    starts.push(start);
    yield;
  }
  return starts;
}
