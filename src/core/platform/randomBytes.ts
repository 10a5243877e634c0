const expoCrypto = () => require('expo-crypto') as typeof import('expo-crypto');

/** Cryptographic random bytes. The phone's script engine has none of its own and asks the system. */
export function randomBytes(length: number): Uint8Array {
  const bytes = new Uint8Array(length);
  const source = globalThis.crypto as Crypto | undefined;
  return source ? source.getRandomValues(bytes) : expoCrypto().getRandomValues(bytes);
}
