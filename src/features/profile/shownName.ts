interface Profile {
  displayNickname: string;
  uniqueId: string | null;
}

/** The name of a user; "@" and the unique ID for a user without one. */
export const shownName = ({ displayNickname, uniqueId }: Profile): string =>
  displayNickname || (uniqueId ? `@${uniqueId}` : '');
