/** Shortcuts for questions in an AI conversation. */
export const CHAT_COMMAND_NAMES = [
  'summarize',
  'key-points',
  'action-items',
  'explain',
  'translate',
  'sources',
] as const;
export type ChatCommandName = (typeof CHAT_COMMAND_NAMES)[number];
