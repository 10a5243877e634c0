import { isRecord } from '@/core/isRecord';
import { deleteSecureItem, getSecureItem, setSecureItem } from '@/core/platform/secureStore';
import type { KeptSession, SecureTokenStore } from './types';

export const SECURE_KEYS = {
  refreshToken: 'quillspire.auth.refreshToken',
  installId: 'quillspire.client.installId',
} as const;

/** Earlier versions of the app wrote the token by itself. */
function readKeptSession(text: string): KeptSession {
  try {
    const kept: unknown = JSON.parse(text);
    if (isRecord(kept) && typeof kept.refreshToken === 'string') {
      return {
        refreshToken: kept.refreshToken,
        userId: typeof kept.userId === 'string' && kept.userId ? kept.userId : null,
      };
    }
  } catch {
    // It is the token.
  }
  return { refreshToken: text, userId: null };
}

export interface MemoryTokenStore extends SecureTokenStore {
  /** While true, no session can be written. */
  failWrites: boolean;
}

export function createMemoryTokenStore(
  seed: { refreshToken?: string | null; userId?: string | null; installId?: string | null } = {},
): MemoryTokenStore {
  let session: KeptSession | null = seed.refreshToken
    ? { refreshToken: seed.refreshToken, userId: seed.userId ?? null }
    : null;
  let installId = seed.installId ?? null;
  const store: MemoryTokenStore = {
    failWrites: false,
    getSession: async () => session,
    async setSession(next) {
      if (store.failWrites) throw new Error('secure store write failed');
      session = next;
    },
    async clearSession() {
      session = null;
    },
    getInstallId: async () => installId,
    async setInstallId(id) {
      installId = id;
    },
  };
  return store;
}

/** Over the device's secure storage. */
export function createDeviceSecureTokenStore(): SecureTokenStore {
  return {
    async getSession() {
      const text = await getSecureItem(SECURE_KEYS.refreshToken);
      return text ? readKeptSession(text) : null;
    },
    setSession: (session) => setSecureItem(SECURE_KEYS.refreshToken, JSON.stringify(session)),
    clearSession: () => deleteSecureItem(SECURE_KEYS.refreshToken),
    getInstallId: () => getSecureItem(SECURE_KEYS.installId),
    setInstallId: (id) => setSecureItem(SECURE_KEYS.installId, id),
  };
}
