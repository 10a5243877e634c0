import type { ChatCommandName } from '@/core/contract/chatCommandNames';

/** Put in front of a question, a command says what is to be done with it. */
export const withCommand = (command: ChatCommandName, text: string): string =>
  `/${command} ${text}`.trimEnd();
