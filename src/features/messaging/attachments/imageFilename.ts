const EXTENSIONS: Record<string, string> = {
  'image/jpeg': '.jpg',
  'image/jpg': '.jpg',
  'image/png': '.png',
  'image/gif': '.gif',
  'image/webp': '.webp',
  'image/heic': '.heic',
  'image/heif': '.heif',
};

/**
 * The name with the extension of its type, because photo libraries go by the extension. Null for types that none of
 * them accepts.
 */
export function imageFilename(filename: string, contentType: string): string | null {
  const extension = EXTENSIONS[contentType.toLowerCase()];
  return extension ? (filename.replace(/(.)\.\w{1,10}$/, '$1') || 'image') + extension : null;
}
