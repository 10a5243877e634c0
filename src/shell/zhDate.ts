function readTime(value: unknown): Date | null {
  if (typeof value !== 'string' || !value.trim()) return null;
  const time = new Date(value);
  return Number.isNaN(time.getTime()) ? null : time;
}

const dateOf = (time: Date) => `${time.getFullYear()}年${time.getMonth() + 1}月${time.getDate()}日`;
const twoDigits = (number: number) => String(number).padStart(2, '0');
/** For example 08:03. */
export const clockOf = (time: Date) => `${twoDigits(time.getHours())}:${twoDigits(time.getMinutes())}`;

/** The date in the device's time zone, for example 2026年1月5日. Returns null for an invalid timestamp. */
export function formatZhDate(value: unknown): string | null {
  const time = readTime(value);
  return time && dateOf(time);
}

/** For example 2026年1月5日 08:03. */
export function formatZhDateTime(value: unknown): string | null {
  const time = readTime(value);
  return time && `${dateOf(time)} ${clockOf(time)}`;
}
