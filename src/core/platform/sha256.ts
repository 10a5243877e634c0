const expoCrypto = () => require('expo-crypto') as typeof import('expo-crypto');

export async function sha256Base64(bytes: Uint8Array<ArrayBuffer>): Promise<string> {
  const subtle = (globalThis.crypto as Crypto | undefined)?.subtle;
  const digest = subtle
    ? await subtle.digest('SHA-256', bytes)
    : await expoCrypto().digest(expoCrypto().CryptoDigestAlgorithm.SHA256, bytes);
  return btoa(String.fromCharCode(...new Uint8Array(digest)));
}
