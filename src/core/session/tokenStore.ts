import { deleteSecureItem, getSecureItem, setSecureItem } from '@/core/platform/secureStore';
import type { SecureTokenStore } from './types';

export const SECURE_KEYS = {
  refreshToken: 'quillspire.auth.refreshToken',
  installId: 'quillspire.client.installId',
} as const;

export interface MemoryTokenStore extends SecureTokenStore {
  /** While true, no refresh token can be written. */
  failWrites: boolean;
}

export function createMemoryTokenStore(
  seed: { refreshToken?: string | null; installId?: string | null } = {},
): MemoryTokenStore {
  let refreshToken = seed.refreshToken ?? null;
  let installId = seed.installId ?? null;
  const store: MemoryTokenStore = {
    failWrites: false,
    getRefreshToken: async () => refreshToken,
    async setRefreshToken(token) {
      if (store.failWrites) throw new Error('secure store write failed');
      refreshToken = token;
    },
    async clearRefreshToken() {
      refreshToken = null;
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
    getRefreshToken: () => getSecureItem(SECURE_KEYS.refreshToken),
    setRefreshToken: (token) => setSecureItem(SECURE_KEYS.refreshToken, token),
    clearRefreshToken: () => deleteSecureItem(SECURE_KEYS.refreshToken),
    getInstallId: () => getSecureItem(SECURE_KEYS.installId),
    setInstallId: (id) => setSecureItem(SECURE_KEYS.installId, id),
  };
}
