const TITLE_FILE_SUFFIXES = ['.txt', '.md', '.markdown', '.doc', '.docx', '.pdf', '.rtf'];

/** A title without the file name's ending that some titles were imported with; anything but a text stays as it is. */
export function normalizeTitle<Title>(title: Title): Title | string {
  if (typeof title !== 'string') return title;
  const trimmed = title.trimEnd();
  const suffix = TITLE_FILE_SUFFIXES.find((ending) => trimmed.toLowerCase().endsWith(ending));
  return (suffix && trimmed.slice(0, -suffix.length).trimEnd()) || title;
}

/** The same record when its title needs no change. */
export function withDisplayTitle<Item extends { title?: string | null }>(item: Item): Item {
  const title = normalizeTitle(item.title);
  return title === item.title ? item : { ...item, title };
}
