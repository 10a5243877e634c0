/*
 * Keeps uploads in memory behind signed URLs that expire. Issuing a target stores nothing: the
 * path, expiry, type, size and checksum go into a signature, and receive computes it again from
 * the request that arrives. Accepted bytes are stored under the URL's path, the same key that read
 * and remove derive from the object.
 */
import { createHash, createHmac, randomBytes, timingSafeEqual } from 'node:crypto';
import { ATTACHMENT_BUCKET_ORIGIN } from '@/core/contract/origins';

const TARGET_SECONDS = 600;

const FOLDERS = {
  chat: 'chat-attachments',
  inbox: 'inbox-attachments',
  messaging: 'dm-attachments',
  avatar: 'profile-avatars',
};

export interface ExpectedObject {
  surface: keyof typeof FOLDERS;
  ownerId: string;
  attachmentId: string;
}

interface UploadDeclaration {
  contentType: string;
  sizeBytes: number;
  sha256Base64: string;
}

const keyOf = ({ surface, ownerId, attachmentId }: ExpectedObject) =>
  `/${FOLDERS[surface]}/${createHash('sha256').update(ownerId).digest('hex')}/${attachmentId}/original`;

/** The bucket for uploads. It accepts only the declared bytes, and only until the upload URL expires. */
export function createObjectStore() {
  // Each store has its own secret, so URLs issued by an earlier store are refused.
  const secret = randomBytes(32);
  const objects = new Map<string, Blob>();

  const sign = (path: string, expires: string, type: string, size: string, checksum: string) =>
    createHmac('sha256', secret).update([path, expires, type, size, checksum].join('\n')).digest('hex');

  return {
    issueTarget(
      object: ExpectedObject,
      { contentType, sizeBytes, sha256Base64 }: UploadDeclaration,
      now: number,
    ) {
      const path = keyOf(object);
      const expires = String(now + TARGET_SECONDS * 1000);
      const signature = sign(path, expires, contentType, String(sizeBytes), sha256Base64);
      return {
        url: `${ATTACHMENT_BUCKET_ORIGIN}${path}?expires=${expires}&signature=${signature}`,
        method: 'PUT',
        expiresAt: new Date(Number(expires)).toISOString(),
        requiredHeaders: { 'content-type': contentType, 'x-amz-checksum-sha256': sha256Base64 },
      };
    },

    /** Undefined if the upload has never finished. */
    read: (object: ExpectedObject): Blob | undefined => objects.get(keyOf(object)),

    remove(object: ExpectedObject): void {
      objects.delete(keyOf(object));
    },

    /** Handles a PUT request. Returns 200, or the status of the error. */
    async receive(url: URL, request: Request, now: number): Promise<number> {
      const expires = url.searchParams.get('expires') ?? '';
      const given = Buffer.from(url.searchParams.get('signature') ?? '');
      const type = request.headers.get('content-type') ?? '';
      const checksum = request.headers.get('x-amz-checksum-sha256') ?? '';
      const bytes = Buffer.from(await request.arrayBuffer());
      // Uses the length of the real body, so a file of another size than declared fails the
      // signature with 403.
      const expected = Buffer.from(sign(url.pathname, expires, type, String(bytes.length), checksum));
      // Lengths are compared first because timingSafeEqual throws when they differ.
      if (given.length !== expected.length || !timingSafeEqual(given, expected) || Number(expires) <= now) {
        return 403;
      }
      // Catches a body with the declared size but other content.
      if (createHash('sha256').update(bytes).digest('base64') !== checksum) return 400;
      // A repeated upload before the expiry replaces the object.
      objects.set(url.pathname, new Blob([bytes], { type }));
      return 200;
    },
  };
}
