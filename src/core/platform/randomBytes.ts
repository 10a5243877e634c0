const expoCrypto = () => require('expo-crypto') as typeof import('expo-crypto');

/** Cryptographically secure. Phones have no `crypto` object, so the bytes come from the system. */
export function randomBytes(length: number): Uint8Array {
  const bytes = new Uint8Array(length);
  const source = globalThis.crypto as Crypto | undefined;
  return source ? source.getRandomValues(bytes) : expoCrypto().getRandomValues(bytes);
}
