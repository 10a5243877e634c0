/** Phones enlarge text themselves, up to the limit of the text view. */
export const scaledType = <Type extends { fontSize: number; lineHeight: number }>(
  type: Type,
  _scale: number,
  _limit?: number,
): Type => type;
