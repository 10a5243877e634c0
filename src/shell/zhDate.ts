function readTime(value: unknown): Date | null {
  if (typeof value !== 'string' || !value.trim()) return null;
  const time = new Date(value);
  return Number.isNaN(time.getTime()) ? null : time;
}

const dateOf = (time: Date) => `${time.getFullYear()}年${time.getMonth() + 1}月${time.getDate()}日`;
const twoDigits = (number: number) => String(number).padStart(2, '0');
/** 08:03 */
export const clockOf = (time: Date) => `${twoDigits(time.getHours())}:${twoDigits(time.getMinutes())}`;

/** A server's timestamp as a date of this device's time zone: 2026年1月5日. */
export function formatZhDate(value: unknown): string | null {
  const time = readTime(value);
  return time && dateOf(time);
}

/** 2026年1月5日 08:03 */
export function formatZhDateTime(value: unknown): string | null {
  const time = readTime(value);
  return time && `${dateOf(time)} ${clockOf(time)}`;
}
