/** Chinese, Japanese and Korean characters are as wide as they are high. */
const WIDE = /[\u1100-\u11ff\u2e80-\ua4cf\uac00-\ud7af\uf900-\ufaff\ufe30-\ufe4f\uff00-\uff60]/;
/** The average width of a Latin character in ems, including spaces. */
const NARROW_SHARE = 0.45;
/**
 * Lines are seldom full, because what does not fit moves to the next one. Latin lines need more spare width: they only
 * break between words.
 */
const SPARE_EMS = 2;
const WIDE_SPARE_EMS = 1;

/** How small the text of a caption may get, relative to the user's text size, and in which steps it shrinks. */
const MIN_TEXT_SCALE = 0.5;
const TEXT_SCALE_STEP = 0.05;

/** The part of the video's height that a caption may cover. */
export const CAPTION_SHARE = 1 / 3;

interface Type {
  fontSize: number;
  lineHeight: number;
}

export interface CaptionRoom {
  width: number;
  height: number;
}

const widthInEms = (line: string): number =>
  [...line].reduce((sum, character) => sum + (WIDE.test(character) ? 1 : NARROW_SHARE), 0);

/**
 * Breaks a caption into as few lines as possible, and returns the width at which all of them are about equally long. So
 * the bubble is not wider than necessary.
 */
export function breakCaption(
  text: string,
  fontSize: number,
  maxWidth: number,
): { lines: number; width: number } {
  const parts = text.split('\n').map((line) => {
    const width = widthInEms(line) * fontSize;
    const spare = (WIDE.test(line) ? WIDE_SPARE_EMS : SPARE_EMS) * fontSize;
    return {
      lines: width <= maxWidth ? 1 : Math.ceil(width / Math.max(fontSize, maxWidth - spare)),
      width: width / Math.ceil(width / maxWidth) + SPARE_EMS * fontSize,
    };
  });
  return {
    lines: parts.reduce((sum, { lines }) => sum + lines, 0),
    width: Math.min(maxWidth, Math.max(...parts.map(({ width }) => width))),
  };
}

/** Returns the first place in which the caption fits. If there is none, the last one, with smaller text. */
export function placeCaption<Place extends CaptionRoom>(
  text: string,
  { fontSize, lineHeight }: Type,
  places: readonly [Place, ...Place[]],
): { place: Place; textScale: number; width: number } {
  const fitIn = (place: Place, textScale: number) => {
    const { lines, width } = breakCaption(text, fontSize * textScale, place.width);
    return { place, textScale, width, fits: lines * lineHeight * textScale <= place.height };
  };
  for (const place of places) {
    const fit = fitIn(place, 1);
    if (fit.fits) return fit;
  }
  const last = places[places.length - 1] ?? places[0];
  let fit = fitIn(last, 1);
  while (!fit.fits && fit.textScale > MIN_TEXT_SCALE) fit = fitIn(last, fit.textScale - TEXT_SCALE_STEP);
  return fit;
}
