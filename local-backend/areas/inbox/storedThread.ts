import type { FlagKey } from '@/core/config/flagDefinitions';
import type { InboxAttachment, InboxMessage, InboxThread } from '@/core/contract/records/inbox';
import type { Conversation, StoredAttachment } from '../messaging/messagingStore';

export interface StoredFile extends Omit<InboxAttachment, 'status'> {
  content: StoredAttachment['content'];
  isDownloaded: boolean;
}

export interface StoredMessage extends Omit<InboxMessage, 'attachments'> {
  files: StoredFile[];
  createdAt: number;
}

export interface StoredThread
  extends Omit<InboxThread, 'preview' | 'lastMessageAt' | 'unreadCount' | 'repliesEnabled'> {
  messages: StoredMessage[];
  /** Number of read messages, counted from the first. */
  read: number;
  isArchived: boolean;
  /** A ticket to which the user can still reply. */
  isOpen: boolean;
  createdAt: number;
  /** The thread exists only while this feature is switched on. */
  flag?: FlagKey;
  /** Set when the thread is a conversation with the platform. */
  conversation?: Conversation;
}
