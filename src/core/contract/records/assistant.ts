// Conversations with the AI assistant, its models, attachments, and shared conversations.

import {
  cursor,
  filename,
  flag,
  INVALID,
  id,
  listOf,
  name,
  nullable,
  number,
  or,
  orNull,
  type Parsed,
  type Parser,
  record,
  text,
  typed,
} from '../parsers';
import type { DomainOperations } from './operationRecords';

/** Texts by language code, such as the placeholders of a text field. */
export const textByLocale: Parser<Record<string, string>> = (value) => {
  if (typeof value !== 'object' || value === null) return INVALID;
  return Object.fromEntries(Object.entries(value).filter(([, each]) => typeof each === 'string'));
};

const conversation = record({
  id,
  title: orNull(name),
  persona: orNull(
    record({
      slug: text,
      name: or(name, ''),
      description: orNull(text),
      inputPlaceholders: or(textByLocale, {}),
    }),
  ),
  isPinned: or(flag, false),
  /** Null before the first message. */
  lastMessageAt: orNull(text),
  updatedAt: orNull(text),
});
export type AiConversation = Parsed<typeof conversation>;

const source = record({ title: name, url: orNull(text), corpusSlug: orNull(text) });
export type AiSource = Parsed<typeof source>;
/** Also used for the sources of a streamed reply. */
export const sourceList = or(listOf(source), []);

const message = record({
  id,
  /** "user" for the user. Any other value stands for the assistant. */
  role: text,
  /** Replies are in Markdown. */
  content: text,
  creditsConsumed: orNull(number),
  ragSources: sourceList,
  attachments: or(listOf(record({ id })), []),
});
export type AiMessage = Parsed<typeof message>;

const model = record({
  id,
  name,
  /** Credits per million tokens. */
  inputCreditsPerM: or(number, 0),
  outputCreditsPerM: or(number, 0),
});
export type ModelMenuItem = Parsed<typeof model>;

const modelMenu = record({
  clusters: or(listOf(record({ label: or(name, ''), models: listOf(model) })), []),
  accountDefaultModel: orNull(id),
  freeDefault: orNull(record({ model: id })),
  deepResearch: orNull(record({ enabled: flag, averageCredits: orNull(number) })),
});
export type ModelMenu = Parsed<typeof modelMenu>;

const quote = record({ id, estimatedCredits: number, confirmedCreditsMaxAllowed: number });

const attachment = record({
  id,
  filename,
  sizeBytes: or(number, 0),
  /**
   * "awaiting_upload", "uploaded", "processing", "awaiting_user_confirmation", "ready", "failed", "deleting"
   * or "deleted".
   */
  status: text,
  /** The price for recognising the text in the file. The offer expires. */
  ocrQuote: orNull(quote),
});
export type ChatAttachment = Parsed<typeof attachment>;

export type AttachmentProcessingDecision =
  | { decision: 'run_paid_ocr'; quoteId: string; confirmedCreditsMax: number }
  | { decision: 'decline_ocr'; quoteId: string };

export const assistantOperations = {
  listConversations: {
    query: typed<{ cursor?: string }>(),
    response: record({ items: listOf(conversation), nextCursor: cursor }),
  },
  getConversation: { response: conversation },
  createConversation: { body: typed<{ personaSlug: string }>(), response: record({ id }) },
  updateConversation: {
    body: typed<{ isPinned: boolean } | { title: string } | { personaSlug: string }>(),
  },
  deleteConversation: {},
  deleteAllConversations: {},
  digestConversation: { body: typed<{ purpose: 'share' }>() },

  /** Newest first. */
  listMessages: {
    query: typed<{ cursor?: string }>(),
    response: record({ items: listOf(message), nextCursor: cursor }),
  },
  /** The response is a stream. */
  sendMessage: {
    body: typed<{
      content: string;
      model: string;
      clientMessageId: string;
      regenerateAssistantMessageId?: string;
    }>(),
  },

  listModels: { response: modelMenu },

  getAttachment: { response: attachment },
  decideAttachmentProcessing: { body: typed<AttachmentProcessingDecision>() },
  deleteAttachment: {},

  /** Null when the conversation is no longer shared. */
  getPublicConversationShare: { response: nullable(record({ title: orNull(name) })) },
} satisfies DomainOperations;
