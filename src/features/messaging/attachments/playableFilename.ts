const EXTENSIONS: Record<string, string> = {
  'audio/mp4': '.m4a',
  'audio/mpeg': '.mp3',
  'audio/wav': '.wav',
  'audio/webm': '.webm',
};
const MAX_LENGTH = 160;

/** A name that every player accepts. Null for types that no player supports. */
export function playableFilename(filename: string, contentType: string): string | null {
  const extension = EXTENSIONS[contentType.split(';')[0]?.trim().toLowerCase() ?? ''];
  if (!extension) return null;
  const safe = filename.replace(/[^\w.-]/g, '_').slice(0, MAX_LENGTH);
  const base = safe.replace(/(.)\.[^.]*$/, '$1');
  const name = /^\.{0,2}$/.test(base) ? 'audio' : base;
  return name.slice(0, MAX_LENGTH - extension.length) + extension;
}
