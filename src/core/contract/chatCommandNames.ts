/** Commands that a user can put in front of a question to the assistant, such as "/summarize". */
export const CHAT_COMMAND_NAMES = [
  'summarize',
  'key-points',
  'action-items',
  'explain',
  'translate',
  'sources',
] as const;
export type ChatCommandName = (typeof CHAT_COMMAND_NAMES)[number];
