/** Put in front of a question, they say what is to be done with it. */
export const COMMANDS = [
  'summarize',
  'key-points',
  'action-items',
  'explain',
  'translate',
  'sources',
] as const;

export const withCommand = (command: (typeof COMMANDS)[number], text: string): string =>
  `/${command} ${text}`.trimEnd();
