/**
 * Returns a function that finds the next occurrence of a mark. For the same mark, `from` must never decrease: the last
 * result is cached, so that even a text full of unclosed marks is searched only once.
 */
export function createMarkFinder(
  text: string,
  isMark: (mark: string, at: number) => boolean = () => true,
): (mark: string, from: number) => number {
  const found = new Map<string, number>();
  return (mark, from) => {
    const cached = found.get(mark);
    if (cached !== undefined && (cached === -1 || cached >= from)) return cached;
    let at = text.indexOf(mark, from);
    while (at !== -1 && !isMark(mark, at)) at = text.indexOf(mark, at + 1);
    found.set(mark, at);
    return at;
  };
}
