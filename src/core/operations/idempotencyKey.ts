import { randomBytes } from '@/core/platform/randomBytes';

/** A new lower-case version-4 UUID. It identifies one action of the user, and its retries use it again. */
export function newIdempotencyKey(random: (length: number) => Uint8Array = randomBytes): string {
  const hex = Array.from(random(16), (byte, index) => {
    if (index === 6) return (byte & 0x0f) | 0x40;
    if (index === 8) return (byte & 0x3f) | 0x80;
    return byte;
  }).map((byte) => byte.toString(16).padStart(2, '0'));
  return [hex.slice(0, 4), hex.slice(4, 6), hex.slice(6, 8), hex.slice(8, 10), hex.slice(10)]
    .map((group) => group.join(''))
    .join('-');
}
