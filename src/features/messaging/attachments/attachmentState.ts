import type { MessagingAttachment } from '@/core/contract/records/messaging';

type AttachmentStatus = Pick<MessagingAttachment, 'state' | 'availability'>;

const STATES = ['processing', 'ready', 'failed'] as const;

/** Older records have no `state`, only `availability`. */
export function attachmentState({
  state,
  availability,
}: AttachmentStatus): (typeof STATES)[number] | 'unknown' {
  if (state !== undefined) return STATES.find((known) => known === state) ?? 'unknown';
  if (availability === 'ready') return 'ready';
  return availability === 'pending' ? 'processing' : 'failed';
}

/** The server has the whole file. */
export const isUsable = (attachment: AttachmentStatus): boolean =>
  attachmentState(attachment) === 'ready' && attachment.availability === 'ready';

/** Whether it can be shown, played or opened. An image needs its file for that. */
export const canBeShown = (attachment: MessagingAttachment): boolean =>
  isUsable(attachment) && (attachment.kind !== 'image' || attachment.downloadable);
