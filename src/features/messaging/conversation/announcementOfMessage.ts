import type { MessagingMessage } from '@/core/contract/records/messaging';

/** What screen readers announce for a new message. Null for the user's own. */
export function announcementOfMessage({ direction, state, author, content, attachments }: MessagingMessage) {
  if (direction === 'self' || state === 'recalled') return null;
  const files = attachments.map(({ kind, filename }) =>
    kind === 'image' ? '图片' : kind === 'audio' ? '语音消息' : `文件 ${filename}`,
  );
  const text = [content.text, ...files].filter(Boolean).join('，');
  return text && `${author?.displayName || '对方'}：${text}`;
}
