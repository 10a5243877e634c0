/** Where a list was left: the first row in sight, and how far it had been scrolled away. */
export interface ScrollPlace {
  rowKey: string;
  offset: number;
}

/** Lasts as long as the app runs. The rows of somebody else do not have these keys. */
const places = new Map<string, ScrollPlace>();

export const scrollPlace = (listName: string): ScrollPlace | undefined => places.get(listName);

export function keepScrollPlace(listName: string, place: ScrollPlace | null): void {
  if (place) places.set(listName, place);
  else places.delete(listName);
}
