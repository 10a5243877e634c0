import type { ClientIdentity } from './types';

export const CLIENT_HEADERS = {
  platform: 'X-Client-Platform',
  version: 'X-Client-Version',
  id: 'X-Client-Id',
} as const;

export const CLIENT_PLATFORM_NATIVE = 'native';

const CLIENT_ID_PATTERN = /^[A-Za-z0-9._:-]{1,64}$/;
const INSTALL_ID_CHARACTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789';
const INSTALL_ID_LENGTH = 26;

/** Signs a request as this installation's and, with a token, as the user's. Changes the headers in place. */
export function applyClientHeaders(
  headers: Headers,
  identity: ClientIdentity,
  accessToken: string | null,
): Headers {
  headers.set(CLIENT_HEADERS.platform, CLIENT_PLATFORM_NATIVE);
  headers.set(CLIENT_HEADERS.version, identity.appVersion);
  headers.set(CLIENT_HEADERS.id, identity.installId);
  if (!headers.has('Accept')) headers.set('Accept', 'application/json');
  if (accessToken) headers.set('Authorization', `Bearer ${accessToken}`);
  else headers.delete('Authorization');
  return headers;
}

/** Hermes has no `crypto` of its own: without one the bytes are random enough to tell installations apart. */
function defaultRandom(length: number): Uint8Array {
  const bytes = new Uint8Array(length);
  const source = globalThis.crypto as Crypto | undefined;
  return source?.getRandomValues ? source.getRandomValues(bytes) : bytes.map(() => Math.random() * 256);
}

export function assertInstallId(id: string): string {
  if (!CLIENT_ID_PATTERN.test(id)) throw new Error('installId violates CLIENT_ID_PATTERN');
  return id;
}

export function generateInstallId(random: (length: number) => Uint8Array = defaultRandom): string {
  const characters = Array.from(random(INSTALL_ID_LENGTH), (byte) =>
    INSTALL_ID_CHARACTERS.charAt(byte % INSTALL_ID_CHARACTERS.length),
  );
  return assertInstallId(`install_${characters.join('')}`);
}
