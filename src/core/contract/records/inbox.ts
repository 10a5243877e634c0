import {
  cursor,
  filename,
  flag,
  id,
  listOf,
  name,
  number,
  or,
  orNull,
  type Parsed,
  record,
  text,
  typed,
} from '../parsers';
import type { DomainOperations } from './operationRecords';

/** Names a notice whose text is part of the app, such as "welcome". Null for texts that the server sends. */
const template = orNull(record({ key: text }));

const thread = record({
  id,
  title: orNull(name),
  preview: orNull(text),
  template,
  /** "content" for a notice about new content. */
  category: or(text, ''),
  /** A button that opens `target`. It is not shown without a label. */
  cta: orNull(record({ label: or(name, ''), target: text })),
  /**
   * The origin: "campaign", "system", "user" for a ticket that the user has opened, or "direct" for a message to this
   * user only.
   */
  source: or(text, ''),
  lastMessageAt: orNull(text),
  unreadCount: or(number, 0),
  repliesEnabled: or(flag, false),
});
export type InboxThread = Parsed<typeof thread>;

const attachment = record({
  id,
  filename,
  contentType: or(text, ''),
  sizeBytes: number,
  /** Only a "ready" file can be downloaded. */
  status: or(text, ''),
  /** The file can be downloaded only once. */
  oneTime: or(flag, false),
});
export type InboxAttachment = Parsed<typeof attachment>;

const message = record({
  id,
  /** "user", "operator" for the support team, or "system". */
  sender: or(text, 'system'),
  /** The text, in Markdown. Null when the app has the text, see `template`. */
  bodyMd: orNull(text),
  template,
  attachments: or(listOf(attachment), []),
});
export type InboxMessage = Parsed<typeof message>;

/** Oldest first. `nextCursor` loads the older messages. */
const messagePage = record({ items: listOf(message), nextCursor: cursor });

const limits = record({
  windowHours: number,
  /** How many tickets the user can open within this time. */
  threadCreateLimit: number,
  /** How many tickets can be open at the same time. */
  openThreadLimit: number,
});

export const inboxOperations = {
  getInboxSummary: { response: record({ unreadThreads: or(number, 0) }) },
  listInboxThreads: {
    query: typed<{ cursor?: string }>(),
    response: record({ items: listOf(thread), nextCursor: cursor }),
  },
  getInboxThread: { response: record({ thread }) },
  listInboxMessages: { query: typed<{ cursor?: string }>(), response: messagePage },
  markInboxThreadRead: {},
  markAllInboxRead: {},
  archiveInboxThread: { body: typed<{ archived: boolean }>() },

  getInboxLimits: { response: limits },
  createInboxThread: { body: typed<{ subject: string; bodyMd: string }>(), response: record({ thread }) },
  createInboxMessage: { body: typed<{ bodyMd: string }>() },
} satisfies DomainOperations;
