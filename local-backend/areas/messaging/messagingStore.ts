import { randomUUID } from 'node:crypto';
import type {
  MessagingAttachment,
  MessagingAttachmentDraft,
  MessagingConversation,
} from '@/core/contract/records/messaging';
import { createEventFeed, type EventFeed } from '../../eventFeed';
import { notFound } from '../../problems';
import type { State } from '../../state';

/** One user's settings of a conversation. */
export interface Participant {
  accountId: string;
  /** Number of read messages, counted from the first. It never decreases. */
  read: number;
  /** Set by the user, and reset when the conversation is read. */
  isMarkedUnread: boolean;
  /** Number of cleared messages, counted from the first. */
  cleared: number;
  hidden: Set<string>;
  pinned: boolean;
  muted: boolean;
  archived: boolean;
  hasBlocked: boolean;
}

export interface StoredAttachment {
  record: MessagingAttachment;
  /** Null for the platform. */
  ownerId: string | null;
  conversationRef: string;
  /** A draft does not belong to a message yet. */
  isSent: boolean;
  /** What the user's device has declared for the upload. */
  declared?: MessagingAttachmentDraft;
  content(): Promise<Blob> | Blob | undefined;
  /** For recordings. */
  transcript?: string;
}

export interface StoredMessage {
  id: string;
  /** Index in the conversation. */
  place: number;
  /** Null for the platform. */
  authorId: string | null;
  text: string;
  attachments: StoredAttachment[];
  isRecalled: boolean;
  clientMessageId?: string;
  createdAt: number;
}
type NewMessage = Partial<Omit<StoredMessage, 'id' | 'place' | 'authorId'>>;

export interface Conversation {
  ref: string;
  kind: MessagingConversation['kind'];
  /** Only for conversations with the platform. The others are named after the other user. */
  title: string;
  participants: Participant[];
  messages: StoredMessage[];
  createdAt: number;
}

/** Long enough for the user to see the sent message first. */
const REPLY_DELAY_MS = 1500;

/** Stores all conversations and messages. How they look to a user is in views.ts. */
export function createMessagingStore(state: Pick<State, 'now'>) {
  const conversations = new Map<string, Conversation>();
  const feeds = new Map<string, EventFeed>();

  const store = {
    attachments: new Map<string, StoredAttachment>(),
    /** Automatic replies by account ID. Null stands for the platform. */
    autoReplies: new Map<string | null, (text: string) => string>(),

    feedOf(accountId: string): EventFeed {
      const feed = feeds.get(accountId) ?? createEventFeed();
      feeds.set(accountId, feed);
      return feed;
    },

    /** Notifies all participants of a change. */
    announce({ ref, participants }: Conversation, event: string): void {
      for (const { accountId } of participants) {
        store.feedOf(accountId).publish(event, { conversationRef: ref });
      }
    },

    startConversation(
      accountIds: string[],
      platformTitle?: string,
      ref: string = randomUUID(),
    ): Conversation {
      const conversation: Conversation = {
        ref,
        kind: platformTitle === undefined ? 'peer' : 'platform',
        title: platformTitle ?? '',
        participants: accountIds.map((accountId) => ({
          accountId,
          read: 0,
          isMarkedUnread: false,
          cleared: 0,
          hidden: new Set(),
          pinned: false,
          muted: false,
          archived: false,
          hasBlocked: false,
        })),
        messages: [],
        createdAt: state.now(),
      };
      conversations.set(conversation.ref, conversation);
      return conversation;
    },

    /** Throws unless the user takes part in the conversation. */
    find(ref: string, accountId: string): { conversation: Conversation; me: Participant } {
      const conversation = conversations.get(ref);
      const me = conversation?.participants.find((each) => each.accountId === accountId);
      if (!conversation || !me) throw notFound('conversation');
      return { conversation, me };
    },

    /** All conversations of a user, latest activity first. */
    allOf: (accountId: string) =>
      [...conversations.values()]
        .flatMap((conversation) => {
          const me = conversation.participants.find((each) => each.accountId === accountId);
          return me ? [{ conversation, me }] : [];
        })
        .sort((a, b) => lastActivity(b.conversation) - lastActivity(a.conversation)),

    findBetween: (one: string, other: string): Conversation | undefined =>
      [...conversations.values()].find(
        ({ kind, participants }) =>
          kind === 'peer' &&
          one !== other &&
          [one, other].every((id) => participants.some((each) => each.accountId === id)),
      ),

    /** Adds a message without notifying anyone. */
    addMessage(conversation: Conversation, authorId: string | null, message: NewMessage): StoredMessage {
      const { messages, participants } = conversation;
      const stored: StoredMessage = {
        text: '',
        attachments: [],
        isRecalled: false,
        createdAt: state.now(),
        ...message,
        id: randomUUID(),
        place: messages.length,
        authorId,
      };
      messages.push(stored);
      for (const attachment of stored.attachments) attachment.isSent = true;
      const author = participants.find((each) => each.accountId === authorId);
      if (author) author.read = messages.length;
      return stored;
    },

    /** Adds a message, notifies all participants, and triggers the automatic reply, if there is one. */
    sendMessage(conversation: Conversation, authorId: string | null, message: NewMessage): StoredMessage {
      const stored = store.addMessage(conversation, authorId, message);
      for (const participant of conversation.participants) participant.archived = false;
      store.announce(conversation, 'message.created');

      const partner = conversation.participants.find((each) => each.accountId !== authorId);
      const partnerId = conversation.kind === 'platform' ? null : (partner?.accountId ?? null);
      const autoReply = partnerId === authorId ? undefined : store.autoReplies.get(partnerId);
      if (autoReply) {
        const reply = () => store.sendMessage(conversation, partnerId, { text: autoReply(stored.text) });
        setTimeout(reply, REPLY_DELAY_MS).unref();
      }
      return stored;
    },
  };
  return store;
}

export type MessagingStore = ReturnType<typeof createMessagingStore>;

export const lastActivity = ({ messages, createdAt }: Conversation): number =>
  messages.at(-1)?.createdAt ?? createdAt;
