import type { StoreApi } from 'zustand/vanilla';

export type AuthStatus =
  'unknown' | 'anonymous' | 'refreshing' | 'authenticated' | 'recoverable-offline' | 'revoking';

export interface AuthSnapshot {
  status: AuthStatus;
  userId: string | null;
  email: string | null;
  emailVerified: boolean;
  messagingProfileComplete: boolean | null;
  /** Rises with every change of the person signed in or of their tokens: late results compare it. */
  generation: number;
  installId: string | null;
}

export interface AuthTokens {
  accessToken: string;
  /** null keeps the one that is stored. */
  refreshToken: string | null;
  expiresIn: number;
  user?: {
    id?: string;
    email?: string;
    emailVerified?: boolean;
    messagingProfileComplete?: boolean;
  };
}

export interface PrincipalChange {
  previousUserId: string | null;
  nextUserId: string | null;
}

export interface SecureTokenStore {
  getRefreshToken(): Promise<string | null>;
  setRefreshToken(token: string): Promise<void>;
  clearRefreshToken(): Promise<void>;
  getInstallId(): Promise<string | null>;
  setInstallId(id: string): Promise<void>;
}

export interface AuthSession {
  store: StoreApi<AuthSnapshot>;
  getSnapshot(): AuthSnapshot;
  subscribe(listener: () => void): () => void;
  bootstrap(): Promise<AuthSnapshot>;
  getInstallId(): string;
  getAccessToken(): string | null;
  hasRefresh(): boolean;
  refreshOnce(): Promise<boolean>;
  applyTokens(tokens: AuthTokens): Promise<void>;
  setMessagingProfileComplete(value: boolean | null, generation: number): void;
  logout(): Promise<void>;
  clearLocal(): Promise<void>;
}
