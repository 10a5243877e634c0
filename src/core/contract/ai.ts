export const DEFAULT_LLM_MODEL = 'google/gemini-2.5-flash-lite';

/** The version of the preview card for shared conversations. */
export const CONVERSATION_SHARE_CARD_VERSION = '3';

/** With the last four, the job has ended. */
export const RESEARCH_JOB_STATUSES = [
  'queued',
  'running',
  'cancelling',
  'succeeded',
  'failed',
  'cancelled',
  'budget_exceeded',
] as const;
