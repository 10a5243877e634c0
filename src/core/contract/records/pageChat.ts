// Questions to the assistant about the page that the user is reading or watching.

import type { PageRef } from '../pageRef';
import { id, listOf, name, or, orNull, type Parsed, record, text, typed } from '../parsers';
import type { DomainOperations } from './operationRecords';

const options = record({
  defaultPersonaSlug: text,
  personas: or(listOf(record({ persona: record({ slug: text, name }), defaultModel: or(id, '') })), []),
});
export type PageChatOptions = Parsed<typeof options>;

const message = record({
  id: orNull(id),
  /** "user" for the user. Any other value stands for the assistant. */
  role: text,
  content: text,
  createdAt: orNull(text),
});
export type PageChatMessage = Parsed<typeof message>;

export const pageChatOperations = {
  getPageChatSuggestions: { query: typed<PageRef>(), response: record({ suggestions: listOf(text) }) },
  getPageChatOptions: { response: options },
  /** The user's conversations about a page. The first one is the one to continue. */
  listPageChatConversations: {
    query: typed<PageRef>(),
    response: record({ conversations: listOf(record({ id })) }),
  },
  /** Oldest first. */
  listPageChatConversationMessages: { response: record({ messages: listOf(message) }) },
  /** The response is a stream. */
  sendPageChatMessage: {
    body: typed<{
      pageRef: PageRef;
      message: string;
      conversationId?: string;
      personaSlug?: string;
      modelId?: string;
    }>(),
  },
} satisfies DomainOperations;
