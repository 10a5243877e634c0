import type { typography } from '../theme';

type Type = ReturnType<typeof typography>;

/** A phone enlarges text itself, up to the limit that the text view is given. */
export const scaledType = (type: Type, _scale: number, _limit?: number): Type => type;
