import { deleteCacheDirectory, writeCacheFile } from '@/core/platform/files';

// Captions of members videos lie in one directory for each person, so that they can go with them.

const SANDBOX = 'quillspire-premium-captions';
const MAX_NAME_LENGTH = 96;

const safeName = (text: string) => text.replace(/[^A-Za-z0-9_-]/g, '_').slice(0, MAX_NAME_LENGTH);
const directoryOf = (userId: string) => `${SANDBOX}/${safeName(userId)}`;

/** Returns the file's address. A file for the same video and language is replaced. */
export const writePremiumCaptionFile = (
  userId: string,
  videoId: string,
  language: string,
  text: string,
): Promise<string> =>
  writeCacheFile(`${directoryOf(userId)}/${safeName(videoId)}-${safeName(language)}.vtt`, text);

export const clearPremiumCaptionSandbox = (userId: string): Promise<void> =>
  deleteCacheDirectory(directoryOf(userId));
