import { ATTACHMENT_UPLOAD_CONTENT_TYPES } from '@/core/contract/attachmentUpload';
import { plainFilename } from '@/core/contract/parsers';

const MIB = 1024 * 1024;

export const MESSAGING_ATTACHMENT_LIMITS = {
  /** The number of files in one message. */
  maxCount: 10,
  maxImageBytes: 10 * MIB,
  maxOtherBytes: 25 * MIB,
  maxEachBytes: 25 * MIB,
  /** For all attachments of one message together. */
  maxConversationBytes: 50 * MIB,
  minVoiceMs: 1000,
  maxVoiceMs: 60_000,
} as const;

export const MESSAGING_ATTACHMENT_MIME_TYPES = ATTACHMENT_UPLOAD_CONTENT_TYPES;

export type MessagingContentType = (typeof MESSAGING_ATTACHMENT_MIME_TYPES)[number];

export const maxBytesForMessagingContentType = (contentType: string): number =>
  contentType.startsWith('image/')
    ? MESSAGING_ATTACHMENT_LIMITS.maxImageBytes
    : MESSAGING_ATTACHMENT_LIMITS.maxOtherBytes;

/**
 * Phones and browsers have other names for some types. Their pickers offer a file only if its type is listed under the
 * name that they know.
 */
const TYPE_ALIASES = new Map<string, MessagingContentType>([
  ['audio/m4a', 'audio/mp4'],
  ['audio/mp3', 'audio/mpeg'],
  ['audio/vnd.wave', 'audio/wav'],
  ['audio/wave', 'audio/wav'],
  ['audio/x-m4a', 'audio/mp4'],
  ['audio/x-wav', 'audio/wav'],
  ['image/jpg', 'image/jpeg'],
  ['text/comma-separated-values', 'text/csv'],
  ['text/x-markdown', 'text/markdown'],
]);

const TYPE_NAMES = [...MESSAGING_ATTACHMENT_MIME_TYPES, ...TYPE_ALIASES.keys()];

/** For the document picker. An iPhone cannot play WebM. */
export const messagingAudioDocumentTypes = (os: string): string[] =>
  TYPE_NAMES.filter((type) => type.startsWith('audio/') && !(os === 'ios' && type === 'audio/webm'));

/** For the document picker. */
export const MESSAGING_DOCUMENT_TYPES = TYPE_NAMES.filter((type) => !/^(image|audio)\//.test(type));

export function assertMime(reported: string | null | undefined): MessagingContentType {
  const name = (reported ?? '').split(';')[0]?.trim().toLowerCase() ?? '';
  const type = TYPE_ALIASES.get(name) ?? MESSAGING_ATTACHMENT_MIME_TYPES.find((known) => known === name);
  if (!type) throw new TypeError('attachment content type is not supported');
  return type;
}

const MAX_FILENAME_LENGTH = 180;

export function safeFilename(name: string, fallback: string): string {
  const safe = plainFilename(name)
    .replace(/[\\/:*?"<>|\p{Cc}]/gu, '_')
    .trim();
  if (/^\.{0,2}$/.test(safe)) return fallback;
  const ending = /\.\w{1,10}$/.exec(safe)?.[0] ?? '';
  const stem = safe.slice(0, Math.min(safe.length, MAX_FILENAME_LENGTH) - ending.length);
  // The cut may have split a character that consists of two UTF-16 units. Remove its first half.
  return stem.replace(/[\uD800-\uDBFF]$/, '') + ending;
}
