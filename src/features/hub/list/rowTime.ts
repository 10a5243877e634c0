import { serverClock } from '@/core/operations';
import { clockOf, formatZhDate } from '@/shell/zhDate';

const DAY_MS = 24 * 60 * 60 * 1000;
const WEEKDAYS = ['星期日', '星期一', '星期二', '星期三', '星期四', '星期五', '星期六'];

const midnightOf = (time: Date) => new Date(time.getFullYear(), time.getMonth(), time.getDate()).getTime();

/** The time of the last activity, as short as possible: 09:05, 昨天 23:59, 星期三, 2026年1月5日. */
export function formatRowTime(timestamp: string | null, now = new Date(serverClock.now())): string {
  const time = new Date(timestamp ?? '');
  if (Number.isNaN(time.getTime())) return '';
  const clock = clockOf(time);
  // Rounded, because a day may have 23 or 25 hours.
  const days = Math.round((midnightOf(now) - midnightOf(time)) / DAY_MS);
  if (days <= 0) return clock;
  if (days === 1) return `昨天 ${clock}`;
  return days < 7 ? (WEEKDAYS[time.getDay()] ?? '') : (formatZhDate(timestamp) ?? '');
}
