// What the server tells about an account. Times are ISO 8601 texts.

import type { ZenPreferences } from '@/features/zen/preferences';

export interface MeRecord {
  id: string;
  email: string;
  emailVerified: boolean;
  displayName: string | null;
  /** Goes with every AI conversation. */
  personalInstructions: string | null;
  /** A language code such as "zh-Hans"; null for no preference. */
  preferredLanguage: string | null;
  deepResearchEnabled: boolean;
  messagingProfileComplete?: boolean;
  /** Only while the account waits for its deletion. */
  accountDeletion?: {
    requestId: string;
    status: 'pending' | 'processing';
    scheduledPurgeAt: string | null;
  };
  personalization: {
    defaultPersonaSlug: string | null;
    personaModelDefaults: Record<string, unknown>;
    /** Absent until the account has any. */
    zenMusic?: ZenPreferences;
    reader: { font: string | null };
    capture: { selectionEnabled: boolean };
  };
  /** The one this user can give to others. */
  referralCode: string;
  createdAt: string;
}

/** What a change of preferences may name. What it leaves out stays; null clears. */
export interface PreferencesUpdate {
  displayName?: string | null;
  personalInstructions?: string | null;
  preferredLanguage?: string | null;
  deepResearchEnabled?: boolean;
  /** The whole record. */
  zenMusic?: ZenPreferences;
  readerFont?: string;
  defaultPersonaSlug?: string;
}

/** How others see the user in direct messaging. */
export interface OwnMessagingProfile {
  profileRef: string;
  /** Null or absent until the user has chosen one. */
  uniqueId?: string | null;
  publicProfileUrl: string | null;
  displayNickname: string;
  avatar: { seed: string; url: string | null };
  about: string | null;
  acceptsMessages: boolean;
  publicProfileEnabled: boolean;
  uniqueIdChangedAt: string | null;
  /** Null when the id may be changed now. */
  uniqueIdCanChangeAt: string | null;
}

export interface OwnMessagingProfileUpdate {
  uniqueId?: string;
  displayNickname?: string;
  about?: string | null;
  publicProfileEnabled?: boolean;
}

/** Who may begin a conversation: anyone, or only people who already share one with the user. */
export type InitialDmAccess = 'open' | 'nobody';

export interface MessagingSettings {
  initialDmAccess: InitialDmAccess;
}

/** Replies that an AI drafts, or sends, in the user's place. */
export interface ManagedDmSettings {
  mode: false | 'draft_only' | 'auto';
  personaSlug: string | null;
  modelId: string | null;
  schedule: { mode: string; startLocal?: string; endLocal?: string };
  replyCooldownSeconds: number;
  dailyCreditCap: number | null;
  dailyGenerationLimit: number | null;
  delegationAcknowledgedAt: string | null;
}

export type ManagedDmSettingsUpdate = Partial<Omit<ManagedDmSettings, 'delegationAcknowledgedAt'>> & {
  /** The user's word for the mode "auto". */
  delegationAcknowledged?: true;
};

/** In whole credits. */
export interface CreditBalance {
  balance: number;
  freeBalance: number;
  freeCycleAllowance?: number | null;
  subscriptionBalance?: number;
  subscriptionCycleAllowance?: number | null;
  rewardBalance: number;
}

export type AccountDeletionStatus = 'pending' | 'processing' | 'completed' | 'cancelled';

export interface AccountDeletionRequest {
  requestId: string;
  status: AccountDeletionStatus;
  requestedAt: string;
  scheduledPurgeAt: string;
  cancellableUntil: string;
  processingStartedAt: string | null;
  completedAt: string | null;
  cancelledAt: string | null;
  /** What outlives the account, such as "financial_ledger". */
  retainedRecordCategories: string[];
  publicStatusUrl?: string;
}

/** What anybody who knows the request's id may see of it. */
export type PublicAccountDeletionStatus = Pick<
  AccountDeletionRequest,
  'requestId' | 'status' | 'requestedAt' | 'scheduledPurgeAt' | 'completedAt' | 'publicStatusUrl'
>;

export interface AuthMethods {
  passwordEnabled: boolean;
  identities: { provider: 'apple' | 'google' }[];
}

export interface WebSession {
  sessionRef: string;
  clientLabel: string | null;
  approximateLocation: string | null;
  lastActiveAt: string;
}

export interface PushPreferences {
  directMessages: boolean;
  platformMessages: boolean;
  dailyContentUpdates: boolean;
  updatedAt: string | null;
}
