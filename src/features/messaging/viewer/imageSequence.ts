import type { MessagingAttachment, MessagingMessage } from '@/core/contract/records/messaging';
import { canBeShown } from '../attachments/attachmentState';

/** One page of the viewer. */
export interface MessageImageSequenceItem {
  attachmentId: string;
  messageId: string;
  mine: boolean;
  authorName: string;
  createdAt: string;
  attachment: MessagingAttachment;
}

/** Messages without a valid time keep their order. */
const byTime = (a: MessagingMessage, b: MessagingMessage): number =>
  Date.parse(a.createdAt) - Date.parse(b.createdAt) || 0;

function imagesOf({ id: messageId, direction, author, createdAt, attachments }: MessagingMessage) {
  const mine = direction === 'self';
  const authorName = author?.displayName || (mine ? '我' : '对方');
  return attachments
    .filter((attachment) => attachment.kind === 'image' && canBeShown(attachment))
    .map((attachment) => ({
      attachmentId: attachment.id,
      messageId,
      mine,
      authorName,
      createdAt,
      attachment,
    }));
}

/** All images of these messages that can be shown, the oldest first and without duplicates. */
export function deriveMessageImageSequence(
  messages: readonly MessagingMessage[],
): MessageImageSequenceItem[] {
  const taken = new Set<string>();
  return [...messages]
    .sort(byTime)
    .filter(({ state }) => state !== 'recalled')
    .flatMap(imagesOf)
    .filter(({ attachmentId }) => !taken.has(attachmentId) && taken.add(attachmentId));
}

export const messageImageIndexOf = (
  items: readonly MessageImageSequenceItem[],
  attachmentId: string,
): number => items.findIndex((item) => item.attachmentId === attachmentId);

/** How many images are loaded on each side of the current one. */
const MESSAGE_IMAGE_PREFETCH_WINDOW = 1;

/** The image at this position and those next to it, in the order in which they are loaded. */
export function residentMessageImages(
  items: readonly MessageImageSequenceItem[],
  position: number,
): MessageImageSequenceItem[] {
  const around = [items[position]];
  for (let distance = 1; distance <= MESSAGE_IMAGE_PREFETCH_WINDOW; distance++) {
    around.push(items[position - distance], items[position + distance]);
  }
  return items[position] ? around.filter((item) => item !== undefined) : [];
}
