/** A browser draws text in exactly the given size, so the user's text size is applied here. */
export function scaledType<Type extends { fontSize: number; lineHeight: number; letterSpacing?: number }>(
  type: Type,
  scale: number,
  limit = Number.POSITIVE_INFINITY,
) {
  const factor = Math.min(scale, limit);
  const { fontSize, lineHeight, letterSpacing } = type;
  return {
    ...type,
    fontSize: fontSize * factor,
    lineHeight: lineHeight * factor,
    ...(letterSpacing && { letterSpacing: letterSpacing * factor }),
  };
}
