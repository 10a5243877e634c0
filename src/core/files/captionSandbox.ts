import { deleteCacheDirectory, writeCacheFile } from '@/core/platform/files';

// The captions of members-only videos are stored in a directory for each user, so that a sign-out can delete them.

const SANDBOX = 'quillspire-premium-captions';
const MAX_NAME_LENGTH = 96;

const safeName = (text: string) => text.replace(/[^A-Za-z0-9_-]/g, '_').slice(0, MAX_NAME_LENGTH);
const directoryOf = (userId: string) => `${SANDBOX}/${safeName(userId)}`;

/** Returns the URI of the file. Replaces an earlier file for the same video and language. */
export const writePremiumCaptionFile = (
  userId: string,
  videoId: string,
  language: string,
  text: string,
): Promise<string> =>
  writeCacheFile(`${directoryOf(userId)}/${safeName(videoId)}-${safeName(language)}.vtt`, text);

export const clearPremiumCaptionSandbox = (userId: string): Promise<void> =>
  deleteCacheDirectory(directoryOf(userId));
