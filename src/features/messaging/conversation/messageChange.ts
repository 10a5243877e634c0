import type { MessagingMessage } from '@/core/contract/records/messaging';

/** How a list of messages changes when something was done to one of them. */
export type MessageChange = (messages: MessagingMessage[]) => MessagingMessage[];

export const withoutMessage =
  (id: string): MessageChange =>
  (messages) =>
    messages.filter((message) => message.id !== id);

export const withRecalled =
  (id: string): MessageChange =>
  (messages) =>
    messages.map((message) => (message.id === id ? { ...message, state: 'recalled' } : message));
