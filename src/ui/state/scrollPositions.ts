/** The position of a list: its first visible row, and how far that row has been scrolled out of view. */
export interface ScrollPosition {
  rowKey: string;
  offset: number;
}

/** Kept until the app is closed. A sign-out needs no cleanup, because the rows of another user have other keys. */
const positions = new Map<string, ScrollPosition>();

export const getScrollPosition = (listName: string): ScrollPosition | undefined => positions.get(listName);

export function saveScrollPosition(listName: string, position: ScrollPosition | null): void {
  if (position) positions.set(listName, position);
  else positions.delete(listName);
}
