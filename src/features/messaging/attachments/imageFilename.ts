const EXTENSIONS: Record<string, string> = {
  'image/jpeg': '.jpg',
  'image/jpg': '.jpg',
  'image/png': '.png',
  'image/gif': '.gif',
  'image/webp': '.webp',
  'image/heic': '.heic',
  'image/heif': '.heif',
};

/** The name with the extension of its type, by which photo libraries go; null for a type that none of them takes. */
export function imageFilename(filename: string, contentType: string): string | null {
  const extension = EXTENSIONS[contentType.toLowerCase()];
  return extension ? (filename.replace(/(.)\.\w{1,10}$/, '$1') || 'image') + extension : null;
}
