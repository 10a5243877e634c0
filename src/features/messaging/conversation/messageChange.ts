import type { MessagingMessage } from '@/core/contract/records/messaging';

/** Changes a list of messages after an action on one of them. */
export type MessageChange = (messages: MessagingMessage[]) => MessagingMessage[];

export const withoutMessage =
  (id: string): MessageChange =>
  (messages) =>
    messages.filter((message) => message.id !== id);

export const withRecalled =
  (id: string): MessageChange =>
  (messages) =>
    messages.map((message) => (message.id === id ? { ...message, state: 'recalled' } : message));
