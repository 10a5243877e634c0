import { ATTACHMENT_BUCKET_ORIGIN } from '@/core/contract/origins';

export const ATTACHMENT_UPLOAD_CONTENT_TYPES = [
  'image/png',
  'image/jpeg',
  'image/webp',
  'audio/mpeg',
  'audio/mp4',
  'audio/wav',
  'audio/webm',
  'text/plain',
  'text/markdown',
  'text/csv',
  'application/pdf',
  'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
] as const;

const IMAGE_MAX_BYTES = 10_485_760;
const FILE_MAX_BYTES = 26_214_400;

/** The rules for uploads with a presigned URL, for the app and the server. */
export const ATTACHMENT_UPLOAD_TRANSFER_POLICY = {
  version: 'attachment-upload-transfer-v1',
  method: 'PUT',
  scheme: 'https',
  allowedOrigins: [ATTACHMENT_BUCKET_ORIGIN],
  allowedPathGrammar: {
    chat: '/chat-attachments/{ownerSha256Hex}/{attachmentId}/original',
    inbox: '/inbox-attachments/{ownerSha256Hex}/{attachmentId}/original',
    messaging: '/dm-attachments/{ownerSha256Hex}/{attachmentId}/original',
    avatar: '/profile-avatars/{ownerSha256Hex}/{assetId}/original',
  },
  query: 'required;opaque-presigned-authority;never-log-or-persist',
  redirects: 'reject-all',
  credentials: 'omit',
  applicationRequestHeaders: {
    required: ['content-type', 'x-amz-checksum-sha256'],
    allowed: ['content-type', 'x-amz-checksum-sha256'],
    forbidden: ['authorization', 'cookie', 'proxy-authorization', 'x-api-key', 'origin', 'referer'],
    allOtherApplicationHeaders: 'forbidden',
    contentType: 'exact-create-intent-content-type',
    checksumSha256: 'exact-create-intent-rfc4648-base64-sha256',
    contentLength:
      'transport-owned;body-byte-length-must-equal-create-intent-sizeBytes;application-must-not-override',
  },
  body: 'exact-original-bytes-used-for-sizeBytes-and-sha256Base64',
  acceptedPutStatuses: [200],
  targetTtlSeconds: 600,
  clockSkewSeconds: 30,
  minimumRemainingLifetimeSeconds: 30,
  persistence: 'memory-only-for-current-draft;never-url-or-requiredHeaders',
  logging: 'never-url-query-requiredHeaders-or-body',
  reconciliation: {
    definitePut200: 'complete',
    uncertainPut:
      'complete-first-with-same-attachment-id;reuse-stable-complete-idempotency-key-when-operation-requires-one',
    completeIdempotency: {
      chat: 'reuse-stable-complete-idempotency-key',
      inbox: 'same-attachment-id;operation-has-no-idempotency-key-header',
      messaging: 'reuse-stable-complete-idempotency-key',
    },
    completeSuccessStatuses: [200, 201],
    completeSuccess: 'ready;200-may-be-idempotent-replay;201-is-newly-verified',
    uploadInvalid:
      'exact-create-intent-replay-with-same-clientAttachmentId-and-identical-canonical-request;require-same-attachment-id-and-fresh-target;then-one-put-and-complete-retry',
    idempotencyConflict: 'terminal-do-not-upload',
    attachmentsNotReady:
      'send-was-attempted-before-ready;keep-draft-and-reconcile-complete;do-not-create-new-id',
    expiredTarget: 'never-reuse;exact-create-intent-replay-for-same-id-fresh-target',
    replayLimit: 1,
  },
  avatar: {
    surface: 'avatar',
    intentOperationId: 'createMessagingAvatarUploadIntent',
    completeOperationId: 'completeMessagingAvatarUpload',
    contentTypes: ['image/png', 'image/jpeg', 'image/webp'],
    maxSizeBytes: 5_242_880,
    completeIdempotency: 'same-assetId;Idempotency-Key-header-required;ready-or-superseded-asset-replays-200',
    completeSuccessStatuses: [200],
    completeFailure:
      'terminal;asset-status-failed;uploaded-objects-deleted;same-clientUploadId-can-never-complete-or-intent-again(409 avatar_upload_failed)',
    retry: 'new-clientUploadId-and-new-intent-then-put-then-complete;never-reuse-old-target',
    uncertainPut:
      'complete-first-with-same-assetId;object-absent-is-terminal-422-object_metadata_missing;then-new-clientUploadId',
    uncertainComplete:
      'retry-identical-complete-once(same-assetId,same-Idempotency-Key);200-means-done;409-avatar_upload_failed-means-new-clientUploadId',
    uploadInvalid: 'terminal;no-same-id-create-intent-replay;new-clientUploadId',
    replayLimit: 0,
    pendingIntentExpiry:
      'target-ttl-600s;pending-asset-older-than-3600s-marked-failed(avatar_upload_expired)-by-hourly-server-gc;original-object-deleted',
    completionReasons: {
      retry: [
        'object_metadata_missing',
        'object_body_unreadable',
        'metadata_size_mismatch',
        'metadata_content_type_mismatch',
        'metadata_checksum_mismatch',
      ],
      replace: ['image_format_mismatch', 'image_undecodable', 'image_pixels_exceeded'],
    },
    terminalReasons: [
      'avatar_upload_failed',
      'avatar_upload_expired',
      'avatar_upload_consumed',
      'avatar_intent_payload_mismatch',
    ],
    outputSanitization: '512x512-circular-png;exif-icc-xmp-gps-stripped;no-content-moderation',
  },
} as const;

/** Where and how to upload a file, as returned by the server. */
export interface PresignedUploadTarget {
  url: string;
  method: string;
  /** ISO 8601. */
  expiresAt: string;
  requiredHeaders: Readonly<Record<string, string>>;
}

/** What the app itself knows about the file. The upload target is checked against it. */
export interface ExpectedUpload {
  surface: keyof typeof ATTACHMENT_UPLOAD_TRANSFER_POLICY.allowedPathGrammar;
  attachmentId: string;
  contentType: string;
  sizeBytes: number;
  sha256Base64: string;
}

const LOWER_CASE_UUID = /^[0-9a-f]{8}-[0-9a-f]{4}-[1-8][0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/;
const SHA256_BASE64 = /^[A-Za-z0-9+/]{43}=$/;

function isExpectationAllowed({
  surface,
  attachmentId,
  contentType,
  sizeBytes,
  sha256Base64,
}: ExpectedUpload) {
  const { avatar } = ATTACHMENT_UPLOAD_TRANSFER_POLICY;
  const types: readonly string[] =
    surface === 'avatar' ? avatar.contentTypes : ATTACHMENT_UPLOAD_CONTENT_TYPES;
  const fileMaxBytes = contentType.startsWith('image/') ? IMAGE_MAX_BYTES : FILE_MAX_BYTES;
  const maxBytes = surface === 'avatar' ? avatar.maxSizeBytes : fileMaxBytes;
  return (
    LOWER_CASE_UUID.test(attachmentId) &&
    types.includes(contentType) &&
    Number.isInteger(sizeBytes) &&
    sizeBytes >= 1 &&
    sizeBytes <= maxBytes &&
    SHA256_BASE64.test(sha256Base64)
  );
}

function isUrlAllowed(text: string, { surface, attachmentId }: ExpectedUpload) {
  const policy = ATTACHMENT_UPLOAD_TRANSFER_POLICY;
  const url = new URL(text);
  const path = policy.allowedPathGrammar[surface]
    .replace('{ownerSha256Hex}', '[0-9a-f]{64}')
    .replace(/\{(attachmentId|assetId)\}/, attachmentId);
  return (
    (policy.allowedOrigins as readonly string[]).includes(url.origin) &&
    url.username === '' &&
    url.password === '' &&
    url.search !== '' &&
    url.hash === '' &&
    url.href === text &&
    new RegExp(`^${path}$`).test(url.pathname)
  );
}

/** Whether the file may be uploaded to this target. Check this before sending anything. */
export function isAllowedAttachmentUploadTarget(
  target: PresignedUploadTarget,
  expected: ExpectedUpload,
  now = Date.now(),
): boolean {
  const policy = ATTACHMENT_UPLOAD_TRANSFER_POLICY;
  try {
    const headers = target.requiredHeaders;
    const remainingMs = Date.parse(target.expiresAt) - now;
    return (
      target.method === policy.method &&
      isExpectationAllowed(expected) &&
      isUrlAllowed(target.url, expected) &&
      Object.keys(headers).length === 2 &&
      headers['content-type'] === expected.contentType &&
      headers['x-amz-checksum-sha256'] === expected.sha256Base64 &&
      remainingMs > policy.minimumRemainingLifetimeSeconds * 1000 &&
      remainingMs <= (policy.targetTtlSeconds + policy.clockSkewSeconds) * 1000
    );
  } catch {
    return false; // a field is missing, or the URL is invalid
  }
}
