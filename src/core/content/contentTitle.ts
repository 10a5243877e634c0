const TITLE_FILE_SUFFIXES = ['.txt', '.md', '.markdown', '.doc', '.docx', '.pdf', '.rtf'];

/** Removes a file extension, which some imported titles have. Returns anything other than a string unchanged. */
export function normalizeTitle<Title>(title: Title): Title | string {
  if (typeof title !== 'string') return title;
  const trimmed = title.trimEnd();
  const suffix = TITLE_FILE_SUFFIXES.find((ending) => trimmed.toLowerCase().endsWith(ending));
  return (suffix && trimmed.slice(0, -suffix.length).trimEnd()) || title;
}

/** Returns the same object when its title needs no change. */
export function withDisplayTitle<Item extends { title?: string | null }>(item: Item): Item {
  const title = normalizeTitle(item.title);
  return title === item.title ? item : { ...item, title };
}
