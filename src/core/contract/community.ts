/**
 * Shared constants for wiki page types, engagement events, comment limits and polls. They are
 * plain values with no logic, and "as const" keeps the literal types, so that unions can be
 * derived from the lists.
 */
export const WIKI_PAGE_TYPES = ['concept', 'entity', 'synthesis'] as const;

export const ENGAGEMENT_EVENT_KINDS = [
  'view',
  'comment',
  'reply',
  'like',
  'ask',
  'digest_saved',
  'signup',
  'playlist_start',
  'playlist_episode',
] as const;

/**
 * The limits overlap, and the tightest one decides. Fifteen comments on each of two pages use up
 * the 30 of an hour, and after such an hour only 10 of the day's 40 are left. The two rate windows
 * are in seconds, but the edit window is in minutes.
 */
export const COMMENT_RATE_LIMITS = {
  perUserPerHour: 30,
  perUserPerDay: 40,
  perUserPerPagePerHour: 15,
  hourWindowSeconds: 3600,
  dayWindowSeconds: 86_400,
  editWindowMinutes: 15,
} as const;

export const POLL_TYPES = ['confirm', 'single_choice', 'multi_choice', 'text'] as const;
export const POLL_STATUSES = ['draft', 'open', 'closed'] as const;
export const POLL_OPTIONS_MIN = 2;
export const POLL_OPTIONS_MAX = 20;
export const POLL_TEXT_ANSWER_MAX_LENGTH = 1000;
