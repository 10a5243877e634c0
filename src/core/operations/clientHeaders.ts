import { CLIENT_HINT_HEADERS } from '@/core/contract/client';
import type { ClientIdentity } from './types';

export const CLIENT_HEADERS = CLIENT_HINT_HEADERS;

export const CLIENT_PLATFORM_NATIVE = 'native';

/** Adds the headers that identify the app and, with a token, the user. Changes `headers` itself. */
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
