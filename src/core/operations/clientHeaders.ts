import { randomBytes } from '@/core/platform/randomBytes';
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

/** Whether a header may carry it. */
export const isInstallId = (id: string): boolean => CLIENT_ID_PATTERN.test(id);

export function generateInstallId(random: (length: number) => Uint8Array = randomBytes): string {
  const characters = Array.from(random(INSTALL_ID_LENGTH), (byte) =>
    INSTALL_ID_CHARACTERS.charAt(byte % INSTALL_ID_CHARACTERS.length),
  );
  return `install_${characters.join('')}`;
}
