import { localDay } from '@/core/content/localDay';
import { COMMENT_RATE_LIMITS } from '@/core/contract/community';
import type { PublicComment } from '@/core/contract/records/engagement';
import { serverClock } from '@/core/operations';

const MINUTE_MS = 60_000;
const EDIT_WINDOW_MS = COMMENT_RATE_LIMITS.editWindowMinutes * MINUTE_MS;

/** Returns how long ago a comment was written, or its date after 30 days. */
export function relativeTime(iso: string, now: number): string {
  const minutes = Math.floor((now - Date.parse(iso)) / MINUTE_MS);
  if (Number.isNaN(minutes)) return '';
  if (minutes < 1) return '刚刚';
  if (minutes < 60) return `${minutes} 分钟前`;
  const hours = Math.floor(minutes / 60);
  if (hours < 24) return `${hours} 小时前`;
  const days = Math.floor(hours / 24);
  if (days === 1) return '昨天';
  return days < 30 ? `${days} 天前` : localDay(iso);
}

type EditTimes = Pick<PublicComment, 'editableUntil' | 'createdAt'>;

/** In epoch milliseconds; NaN when unknown. */
export const endOfEdits = ({ editableUntil, createdAt }: EditTimes): number =>
  Date.parse(editableUntil ?? '') || Date.parse(createdAt) + EDIT_WINDOW_MS;

/** Whether to offer an edit. The server decides whether it is allowed. */
export function isCommentEditable(comment: EditTimes, now = serverClock.now()): boolean {
  const end = endOfEdits(comment);
  return Number.isNaN(end) || now < end;
}
