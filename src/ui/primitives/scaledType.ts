/** A phone enlarges text itself, up to the limit that the text view is given. */
export const scaledType = <Type extends { fontSize: number; lineHeight: number }>(
  type: Type,
  _scale: number,
  _limit?: number,
): Type => type;
