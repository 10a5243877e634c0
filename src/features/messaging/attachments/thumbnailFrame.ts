const MAX = { width: 196, height: 280 };
const MIN = 88;

/** The size of an image in a message. Small images are enlarged. */
export function thumbnailFrame({ width, height }: { width: number; height: number }) {
  const scale = Math.min(MAX.width / width, MAX.height / height);
  if (!(scale > 0 && Number.isFinite(scale))) return { width: MAX.width, height: 146 };
  return {
    width: Math.max(MIN, Math.round(width * scale)),
    height: Math.max(MIN, Math.round(height * scale)),
  };
}
