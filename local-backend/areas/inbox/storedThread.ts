import type { InboxAttachment, InboxMessage, InboxThread } from '@/core/contract/records/inbox';
import type { Conversation, StoredAttachment } from '../messaging/world';

export interface StoredFile extends Omit<InboxAttachment, 'status'> {
  content: StoredAttachment['content'];
  isTaken: boolean;
}

export interface StoredMessage extends Omit<InboxMessage, 'attachments'> {
  files: StoredFile[];
  createdAt: number;
}

export interface StoredThread
  extends Omit<InboxThread, 'preview' | 'lastMessageAt' | 'unreadCount' | 'repliesEnabled'> {
  messages: StoredMessage[];
  /** How many messages have been read, from the first on. */
  read: number;
  isArchived: boolean;
  /** A ticket that support still works on. */
  isOpen: boolean;
  createdAt: number;
  /** Where it is written, if it is a conversation with the platform. */
  conversation?: Conversation;
}
