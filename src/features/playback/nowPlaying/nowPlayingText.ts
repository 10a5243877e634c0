export const NOW_PLAYING_BRAND = 'Quillspire';
export const NOW_PLAYING_SLEEP_SUFFIX = '停止';

/** The time of day at which playback will stop, or null without a deadline. */
export function formatSleepDeadlineClock(endsAt?: number | null, locale?: string): string | null {
  if (!endsAt || !Number.isFinite(endsAt) || endsAt < 0) return null;
  const date = new Date(endsAt);
  if (Number.isNaN(date.getTime())) return null;
  try {
    return date.toLocaleTimeString(locale, { hour: '2-digit', minute: '2-digit' });
  } catch {
    return [date.getHours(), date.getMinutes()].map((part) => String(part).padStart(2, '0')).join(':');
  }
}

/** For example "23:30 停止". */
export function formatSleepDeadline(endsAt?: number | null, locale?: string): string | null {
  const clock = formatSleepDeadlineClock(endsAt, locale);
  return clock && `${clock} ${NOW_PLAYING_SLEEP_SUFFIX}`;
}

/** The second line in media controls: "Quillspire · 23:30 停止", or only the brand. */
export function buildNowPlayingArtist(endsAt?: number | null, locale?: string): string {
  const deadline = formatSleepDeadline(endsAt, locale);
  return deadline ? `${NOW_PLAYING_BRAND} · ${deadline}` : NOW_PLAYING_BRAND;
}
