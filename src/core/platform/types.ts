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

/** Sent to the server unread. */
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
  /** Whatever is still sent to the token reaches nobody. The next one comes when somebody asks for it. */
  abandonDeviceToken(): Promise<void>;
  ensureNotificationChannels(): Promise<void>;
  addTokenListener(callback: (token: string) => void): Removable;
  addNotificationListener(callback: (payload: unknown) => void): Removable;
  addResponseListener(callback: (payload: unknown) => void): Removable;
  /** Of the last tap, which may have started the app. The device holds it until it is cleared. */
  getLastResponsePayload(): unknown;
  clearLastResponse(): void;
  setBadgeCount(count: number): Promise<boolean>;
  /** What arrives while the app is in front is shown too, unless it tells of what is in sight already. */
  configureForegroundPresentation(isInSight: (payload: unknown) => boolean): Promise<void>;
  /** Takes those that the phone still lists off its list, if their payload says that they are over. */
  dismiss(isOver: (payload: unknown) => boolean): Promise<void>;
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

/** What this device can do, grouped by concern. Nothing outside core/platform asks which device it is. */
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
    /** The newest listener is asked first; true consumes the press. */
    registerBackHandler(handler: () => boolean): () => void;
    statusBarTranslucent: boolean;
    showTransientMessage(text: string, duration?: 'short' | 'long'): boolean;
    haptics: { selection(): void; impact(): void };
  };
}
