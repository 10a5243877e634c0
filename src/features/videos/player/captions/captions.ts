import { NATIVE_PLAYBACK_CAPTION_LANGUAGES } from '@/core/contract/content';

export const CAPTION_LANGUAGES = NATIVE_PLAYBACK_CAPTION_LANGUAGES;
/** Null instead of a language means that captions are off. */
export type CaptionLanguage = (typeof CAPTION_LANGUAGES)[number];

const LABELS: Record<CaptionLanguage, string> = { 'zh-Hans': '中文', en: '英文' };

export const captionLabel = (language: CaptionLanguage | null): string =>
  language ? LABELS[language] : '关闭';

/** After the last language, the captions are off. After that comes the first language again. */
export const nextCaptionLanguage = (language: CaptionLanguage | null): CaptionLanguage | null =>
  CAPTION_LANGUAGES[language ? CAPTION_LANGUAGES.indexOf(language) + 1 : 0] ?? null;

export interface CaptionCue {
  startSec: number;
  /** The cue is no longer shown at this time. */
  endSec: number;
  text: string;
}

const TIMESTAMP = /^(?:(\d{2,}):)?(\d{2}):(\d{2})[.,](\d{1,3})$/;

/** Returns seconds, or null for invalid text. */
export function parseTimestamp(text: string): number | null {
  const match = TIMESTAMP.exec(text.trim());
  if (!match) return null;
  const [, hours = '0', minutes, seconds, fraction = ''] = match;
  return (
    Number(hours) * 3600 + Number(minutes) * 60 + Number(seconds) + Number(fraction.padEnd(3, '0')) / 1000
  );
}

/** A valid file can only write these characters as references. */
const REFERENCES = new Map([
  ['&amp;', '&'],
  ['&lt;', '<'],
  ['&gt;', '>'],
  ['&nbsp;', '\u00a0'],
  ['&lrm;', '\u200e'],
  ['&rlm;', '\u200f'],
]);

function parseCue(block: string): CaptionCue | null {
  const lines = block.split('\n').filter((line) => line.trim());
  const timing = lines.findIndex((line) => line.includes('-->'));
  const [start = '', rest = ''] = lines[timing]?.split('-->') ?? [];
  const startSec = parseTimestamp(start);
  // The end time may be followed by settings.
  const endSec = parseTimestamp(rest.trim().split(/\s/)[0] ?? '');
  if (startSec === null || endSec === null || endSec < startSec) return null;
  const text = lines
    .slice(timing + 1)
    .join('\n')
    .replace(/<[^<>]*>/g, '')
    .replace(/&\w+;/g, (reference) => REFERENCES.get(reference) ?? reference)
    .trim();
  return text ? { startSec, endSec, text } : null;
}

/** Returns the cues of a WebVTT file, sorted by their start. Invalid cues are skipped. */
export const parseVtt = (text: string): CaptionCue[] =>
  text
    .replace(/\r\n?/g, '\n')
    .split(/\n{2,}/)
    .map(parseCue)
    .filter((cue) => cue !== null)
    .sort((a, b) => a.startSec - b.startSec);

/** If cues overlap, the earlier one is shown until it ends. */
export const cueAt = (cues: readonly CaptionCue[], positionSec: number): CaptionCue | null =>
  cues.find(({ startSec, endSec }) => startSec <= positionSec && positionSec < endSec) ?? null;
