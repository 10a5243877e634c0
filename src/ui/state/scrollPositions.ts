/** The position of a list: its first visible row, and how far that row has been scrolled out of view. */
export interface ScrollPosition {
  rowKey: string;
  offset: number;
}

/** Kept until the app is closed. A sign-out needs no cleanup, because the rows of another user have other keys. */
const places = new Map<string, ScrollPosition>();

export const getScrollPosition = (listName: string): ScrollPosition | undefined => places.get(listName);

export function saveScrollPosition(listName: string, place: ScrollPosition | null): void {
  if (place) places.set(listName, place);
  else places.delete(listName);
}
