import { ATTACHMENT_BUCKET_ORIGIN } from '@/core/contract/origins';
import {
  type ExpectedUpload,
  isAllowedAttachmentUploadTarget,
  type PresignedUploadTarget,
} from './attachmentUpload';

const NOW = Date.parse('2026-03-01T00:00:00Z');
const ID = '0b7e4a52-6c1d-4f3a-9e88-5d2c7b9a1f04';
const after = (seconds: number) => new Date(NOW + seconds * 1000).toISOString();
const urlOf = (path: string) => `${ATTACHMENT_BUCKET_ORIGIN}${path}`;
const PATH = `/dm-attachments/${'a'.repeat(64)}/${ID}/original`;

const expected: ExpectedUpload = {
  surface: 'messaging',
  attachmentId: ID,
  contentType: 'image/png',
  sizeBytes: 10_485_760,
  sha256Base64: `${'A'.repeat(43)}=`,
};
const headers = { 'content-type': expected.contentType, 'x-amz-checksum-sha256': expected.sha256Base64 };
const target: PresignedUploadTarget = {
  url: urlOf(`${PATH}?X-Amz-Signature=ab%2Fcd`),
  method: 'PUT',
  expiresAt: after(600),
  requiredHeaders: headers,
};
const avatar = {
  target: { url: urlOf(`/profile-avatars/${'0'.repeat(64)}/${ID}/original?x=1`) },
  expected: { surface: 'avatar', sizeBytes: 5_242_880 },
} as const;
const pdf = { contentType: 'application/pdf', sizeBytes: 26_214_400 };

type Change = { target?: object; expected?: object };

const allowed: Record<string, Change> = {
  'an image of the maximum size': {},
  'a document of the maximum size': {
    expected: pdf,
    target: { requiredHeaders: { ...headers, 'content-type': pdf.contentType } },
  },
  'an avatar': avatar,
  'a target with 31 seconds left': { target: { expiresAt: after(31) } },
  'a target with 630 seconds left': { target: { expiresAt: after(630) } },
};

const refused: Record<string, Change> = {
  'an image one byte too large': { expected: { sizeBytes: 10_485_761 } },
  'an avatar one byte too large': { ...avatar, expected: { ...avatar.expected, sizeBytes: 5_242_881 } },
  'an empty file': { expected: { sizeBytes: 0 } },
  'an unsupported type': {
    expected: { contentType: 'image/gif' },
    target: { requiredHeaders: { ...headers, 'content-type': 'image/gif' } },
  },
  'another method': { target: { method: 'POST' } },
  'another host': { target: { url: `https://elsewhere.example${PATH}?x=1` } },
  'the allowed host as a user name': {
    target: { url: `${ATTACHMENT_BUCKET_ORIGIN}@elsewhere.example${PATH}?x=1` },
  },
  'plain http': { target: { url: urlOf(`${PATH}?x=1`).replace('https', 'http') } },
  'an explicit default port': { target: { url: `${ATTACHMENT_BUCKET_ORIGIN}:443${PATH}?x=1` } },
  'no signature': { target: { url: urlOf(PATH) } },
  'a fragment': { target: { url: urlOf(`${PATH}?x=1#y`) } },
  'a path that changes when it is parsed': { target: { url: urlOf(`/x/..${PATH}?x=1`) } },
  "another surface's path": { target: { url: urlOf(`${PATH}?x=1`).replace('dm-', 'chat-') } },
  "another file's ID": { expected: { attachmentId: ID.replace('0b', '0c') } },
  'an ID that is a regular expression': { expected: { attachmentId: '.*' } },
  'an additional header': { target: { requiredHeaders: { ...headers, 'content-length': '1' } } },
  'a checksum of other bytes': {
    target: { requiredHeaders: { ...headers, 'x-amz-checksum-sha256': `${'B'.repeat(43)}=` } },
  },
  'a target with 30 seconds left': { target: { expiresAt: after(30) } },
  'a target that is valid for too long': { target: { expiresAt: after(631) } },
  'an invalid expiry': { target: { expiresAt: 'soon' } },
  'an invalid URL': { target: { url: 'attachments' } },
  'no headers at all': { target: { requiredHeaders: undefined } },
};

const check = (change: Change) =>
  isAllowedAttachmentUploadTarget({ ...target, ...change.target }, { ...expected, ...change.expected }, NOW);

test.each(Object.entries(allowed))('allows %s', (_name, change) => {
  expect(check(change)).toBe(true);
});

test.each(Object.entries(refused))('rejects %s', (_name, change) => {
  expect(check(change)).toBe(false);
});
