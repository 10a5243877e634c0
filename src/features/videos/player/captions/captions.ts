import { withoutReferences } from '@/core/content/characterReferences';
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

/** The start and the end of a cue, which settings may follow; null for any other line. */
function parseTimes(line: string): Pick<CaptionCue, 'startSec' | 'endSec'> | null {
  const [start = '', rest = ''] = line.split('-->');
  const startSec = parseTimestamp(start);
  const endSec = parseTimestamp(rest.trim().split(/\s/)[0] ?? '');
  return startSec === null || endSec === null ? null : { startSec, endSec };
}

const isEmpty = (line: string | undefined) => !line?.trim();

/** Parses the cues of lines without an empty one between them. Usually there is only one. */
function parseCues(block: string): CaptionCue[] {
  const lines = block.split('\n');
  const timings = lines.flatMap((line, index) => {
    const times = parseTimes(line);
    return times ? [{ ...times, index }] : [];
  });
  return timings.flatMap(({ startSec, endSec, index }, position) => {
    const next = timings[position + 1]?.index;
    // The next cue may begin with its number, or with a name that follows a line of spaces.
    const hasName =
      next !== undefined && (/^\s*\d+\s*$/.test(lines[next - 1] ?? '') || isEmpty(lines[next - 2]));
    const markup = lines
      .slice(index + 1, hasName ? next - 1 : next)
      .filter((line) => !isEmpty(line))
      .join('\n');
    const text = withoutReferences(markup.replace(/<[^<>]*>/g, '')).trim();
    return text && startSec <= endSec ? [{ startSec, endSec, text }] : [];
  });
}

/** Returns the cues of a WebVTT file, sorted by their start. Invalid cues are skipped. */
export const parseVtt = (text: string): CaptionCue[] =>
  text
    .replace(/\r\n?/g, '\n')
    .split(/\n{2,}/)
    .flatMap(parseCues)
    .sort((a, b) => a.startSec - b.startSec);

/** If cues overlap, the earlier one is shown until it ends. */
export const cueAt = (cues: readonly CaptionCue[], positionSec: number): CaptionCue | null =>
  cues.find(({ startSec, endSec }) => startSec <= positionSec && positionSec < endSec) ?? null;
