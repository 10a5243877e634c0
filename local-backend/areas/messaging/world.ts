import { randomUUID } from 'node:crypto';
import type {
  MessagingAttachment,
  MessagingAttachmentDraft,
  MessagingConversation,
} from '@/core/contract/records/messaging';
import { createEventFeed, type EventFeed } from '../../eventFeed';
import { notFound } from '../../problems';
import type { State } from '../../state';

/** What a conversation is to one of those who take part in it. */
export interface Participant {
  accountId: string;
  /** How many messages have been read, from the first on. Never goes down. */
  read: number;
  /** Set by hand, until the conversation is read again. */
  isMarkedUnread: boolean;
  /** How many messages were cleared away, from the first on. */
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
  /** A draft belongs to no message yet. */
  isSent: boolean;
  /** What the owner's phone has said of an upload. */
  declared?: MessagingAttachmentDraft;
  content(): Promise<Blob> | Blob | undefined;
  /** What is said in it. */
  transcript?: string;
}

export interface StoredMessage {
  id: string;
  /** How many messages stand before it. */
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
  /** Of those with the platform; the others are called after the other side. */
  title: string;
  participants: Participant[];
  messages: StoredMessage[];
  createdAt: number;
}

/** Time enough to see the own message arrive. */
const ANSWER_AFTER_MS = 1500;

/** Who writes to whom. Knows nothing of how it looks to them. */
export function createWorld(state: Pick<State, 'now'>) {
  const conversations = new Map<string, Conversation>();
  const feeds = new Map<string, EventFeed>();

  const world = {
    attachments: new Map<string, StoredAttachment>(),
    /** Who answers without being asked twice, and what; null stands for the platform. */
    answers: new Map<string | null, (text: string) => string>(),

    feedOf(accountId: string): EventFeed {
      const feed = feeds.get(accountId) ?? createEventFeed();
      feeds.set(accountId, feed);
      return feed;
    },

    /** Tells everybody there that something has changed. */
    announce({ ref, participants }: Conversation, event: string): void {
      for (const { accountId } of participants) {
        world.feedOf(accountId).publish(event, { conversationRef: ref });
      }
    },

    begin(accountIds: string[], platformTitle?: string, ref: string = randomUUID()): Conversation {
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

    /** One of the person's own conversations. */
    find(ref: string, accountId: string): { conversation: Conversation; me: Participant } {
      const conversation = conversations.get(ref);
      const me = conversation?.participants.find((each) => each.accountId === accountId);
      if (!conversation || !me) throw notFound('conversation');
      return { conversation, me };
    },

    /** All conversations of one person, the latest first. */
    allOf: (accountId: string) =>
      [...conversations.values()]
        .flatMap((conversation) => {
          const me = conversation.participants.find((each) => each.accountId === accountId);
          return me ? [{ conversation, me }] : [];
        })
        .sort((a, b) => lastActivity(b.conversation) - lastActivity(a.conversation)),

    between: (one: string, other: string): Conversation | undefined =>
      [...conversations.values()].find(
        ({ kind, participants }) =>
          kind === 'peer' &&
          one !== other &&
          [one, other].every((id) => participants.some((each) => each.accountId === id)),
      ),

    /** Adds a message of which nobody hears. */
    store(conversation: Conversation, authorId: string | null, message: NewMessage): StoredMessage {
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

    /** Somebody writes: everybody there hears of it, and whoever answers by themselves does. */
    post(conversation: Conversation, authorId: string | null, message: NewMessage): StoredMessage {
      const stored = world.store(conversation, authorId, message);
      for (const participant of conversation.participants) participant.archived = false;
      world.announce(conversation, 'message.created');

      const partner = conversation.participants.find((each) => each.accountId !== authorId);
      const partnerId = conversation.kind === 'platform' ? null : (partner?.accountId ?? null);
      const answer = partnerId === authorId ? undefined : world.answers.get(partnerId);
      if (answer) {
        const reply = () => world.post(conversation, partnerId, { text: answer(stored.text) });
        setTimeout(reply, ANSWER_AFTER_MS).unref();
      }
      return stored;
    },
  };
  return world;
}

export type World = ReturnType<typeof createWorld>;

export const lastActivity = ({ messages, createdAt }: Conversation): number =>
  messages.at(-1)?.createdAt ?? createdAt;
