import { nearestOption } from '../readerSettings';

/** The option nearest to a size, and the smaller one if two are equally near. */
export const snapReaderFontSize = (size: number, options: readonly number[]): number =>
  nearestOption(options, size, options[0] ?? size);

/** The text size while the user changes it with two fingers. */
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
