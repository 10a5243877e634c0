import { nearestOption } from '../readerSettings';

/** The option nearest to a size; the smaller of two that are as near. */
export const snapReaderFontSize = (size: number, options: readonly number[]): number =>
  nearestOption(options, size, options[0] ?? size);

/** The size of the text while two fingers change it. */
export function pinchPreviewFontSize(
  baseSize: number,
  startScale: number,
  currentScale: number,
  min: number,
  max: number,
): number {
  const isPinch = startScale > 0 && Number.isFinite(currentScale);
  return Math.min(max, Math.max(min, isPinch ? (baseSize * currentScale) / startScale : baseSize));
}
