/*
 * Presents a messaging conversation in the shape of a stored thread, so that the inbox can treat
 * it like its own. The messages are a snapshot of what the participant is shown at the time of the
 * call, while the read count and the archive flag are accessors that work on the participant
 * directly.
 */
import type { Conversation, Participant, StoredMessage as WrittenMessage } from '../messaging/messagingStore';
import { shownTo } from '../messaging/views';
import type { StoredMessage, StoredThread } from './storedThread';

/**
 * A message without an author comes from the platform and is shown as the operator's. A recalled
 * one keeps its position in the list, which the read count depends on, but loses its text and
 * files.
 */
const toStored = ({
  id,
  authorId,
  text,
  attachments,
  isRecalled,
  createdAt,
}: WrittenMessage): StoredMessage => ({
  id,
  sender: authorId === null ? 'operator' : 'user',
  bodyMd: isRecalled ? '消息已撤回' : text || '[附件]',
  template: null,
  files: isRecalled
    ? []
    : attachments.map(({ record, content }) => ({
        id: record.id,
        filename: record.filename,
        contentType: record.contentType,
        sizeBytes: record.sizeBytes,
        oneTime: false,
        content,
        isDownloaded: false,
      })),
  createdAt,
});

/**
 * Shows a conversation with the platform as a thread. Reading or archiving the thread changes the conversation, too.
 */
export function toPlatformThread(conversation: Conversation, me: Participant): StoredThread {
  const shown = shownTo(conversation, me);
  return {
    id: conversation.ref,
    title: conversation.title,
    template: null,
    category: 'notice',
    cta: null,
    source: 'direct',
    isOpen: true,
    createdAt: conversation.createdAt,
    conversation,
    messages: shown.map(toStored),
    // me.read is a position in the whole conversation, while a thread counts the messages shown.
    // With shown places 0, 2 and 5 and me.read at 3, two are read.
    get read() {
      const read = shown.filter(({ place }) => place < me.read).length;
      if (!me.isMarkedUnread) return read;
      // The platform's latest message counts as unread again.
      const last = shown.findLastIndex(({ authorId }) => authorId === null);
      // With the platform's latest message at index 4 and six messages read, the result is 4, so
      // that message is unread again. If the platform has written nothing, the count stands.
      return last < 0 ? read : Math.min(read, last);
    },
    set read(count) {
      // Converts a count back to a position: for places 0, 2 and 5, a count of 2 gives 2 + 1 = 3.
      // Math.max keeps the position from moving back, and a count of 0 leaves it alone.
      me.read = Math.max(me.read, (shown[count - 1]?.place ?? -1) + 1);
      me.isMarkedUnread = false;
    },
    get isArchived() {
      return me.archived;
    },
    set isArchived(isArchived) {
      me.archived = isArchived;
    },
  };
}
