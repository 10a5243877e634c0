export type ProviderAuthPurpose = 'sign-in' | 'link' | 'unlink' | 'password-enrollment' | 'account-deletion';

export type AppleCredential = {
  identityToken: string;
  authorizationCode: string;
  rawNonce: string;
};

export interface AppleAuthenticationPort {
  isAvailable(): Promise<boolean>;
  authorize(purpose: Exclude<ProviderAuthPurpose, 'password-enrollment'>): Promise<AppleCredential>;
}

/** Passed on to the server unchanged. */
export type GoogleCredential = Record<string, unknown>;

export interface GoogleAuthenticationPort {
  authorize(purpose: ProviderAuthPurpose): Promise<GoogleCredential>;
  clearState(): Promise<void>;
}

export type PushPermission = 'granted' | 'provisional' | 'denied' | 'undetermined';

export interface Removable {
  remove(): void;
}

export interface NativePushPort {
  getPermission(): Promise<PushPermission>;
  requestPermission(reason: string): Promise<PushPermission>;
  openSettings(): Promise<void>;
  getDeviceToken(): Promise<string | null>;
  rotateDeviceToken(): Promise<string | null>;
  /** Notifications to the old token no longer arrive. `getDeviceToken` creates the next one. */
  abandonDeviceToken(): Promise<void>;
  ensureNotificationChannels(): Promise<void>;
  addTokenListener(callback: (token: string) => void): Removable;
  addNotificationListener(callback: (payload: unknown) => void): Removable;
  addResponseListener(callback: (payload: unknown) => void): Removable;
  /**
   * The payload of the last notification that was tapped. The tap may have started the app. The device keeps it until
   * it is cleared.
   */
  getLastResponsePayload(): unknown;
  clearLastResponse(): void;
  setBadgeCount(count: number): Promise<boolean>;
  /** Notifications are also shown while the app is in the foreground, unless the user already sees their content. */
  configureForegroundPresentation(isVisible: (payload: unknown) => boolean): Promise<void>;
  /** Removes delivered notifications from the phone if `isOutdated` returns true for their payload. */
  dismiss(isOutdated: (payload: unknown) => boolean): Promise<void>;
  dismissAll(): Promise<void>;
}

export type PermissionState = 'undetermined' | 'granted' | 'denied' | 'blocked';

export interface PermissionResponse {
  granted: boolean;
  status: string;
  canAskAgain: boolean;
}

export interface FileShareSheet {
  isAvailableAsync(): Promise<boolean>;
  shareAsync(fileUri: string, options: { mimeType: string; dialogTitle: string }): Promise<void>;
}

/** The functions of the device, grouped by topic. */
export interface PlatformAdapters {
  os: 'android' | 'ios';
  auth: {
    apple: AppleAuthenticationPort;
    appleButtonSupported: boolean;
    appleProofSupported: boolean;
    appleIdentityReadOnly: boolean;
    google: GoogleAuthenticationPort;
    googleSignInSupported: boolean;
    emailAuthSupported: boolean;
  };
  push: { supported: boolean; createPort(): NativePushPort };
  media: {
    backgroundPlaybackReady: boolean;
    backgroundPlaybackBlockedReason: string | null;
    applyBackgroundPolicy<Engine>(engine: Engine): Engine;
  };
  links: {
    verifiedWebLinks: boolean;
    scheme: string;
    storeListing: { primaryUrl: string; fallbackUrl: string };
    openStoreListing(): Promise<void>;
    disabledReason: string | null;
  };
  permissions: {
    toState(response: PermissionResponse | null | undefined): PermissionState;
    needsSettingsRecovery(state: PermissionState): boolean;
    openSettings(): Promise<void>;
  };
  share: { fileShare: FileShareSheet | null };
  system: {
    /** The newest handler is called first. If it returns true, the others are not called. */
    registerBackHandler(handler: () => boolean): () => void;
    statusBarTranslucent: boolean;
    showTransientMessage(text: string, duration?: 'short' | 'long'): boolean;
    haptics: { selection(): void; impact(): void };
  };
}
