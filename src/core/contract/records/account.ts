// The user's account. Times are in ISO 8601 format.

import {
  flag,
  id,
  listOf,
  name,
  nullable,
  oneOf,
  optional,
  or,
  orNull,
  type Parsed,
  record,
  text,
  typed,
} from '../parsers';
import type { ProviderProof } from './auth';
import type { DomainOperations } from './operationRecords';
import { zenPreferences } from './zen';

/** A deletion without a known status is still pending. */
const deletionStatus = or(oneOf('pending', 'processing', 'completed', 'cancelled'), 'pending');

const me = record({
  id,
  email: or(text, ''),
  emailVerified: or(flag, false),
  displayName: orNull(name),
  /** Sent to the AI with every conversation. */
  personalInstructions: orNull(text),
  /** A language code such as "zh-Hans"; null for no preference. */
  preferredLanguage: orNull(text),
  deepResearchEnabled: or(flag, false),
  messagingProfileComplete: optional(flag),
  accountDeletion: optional(
    record({ requestId: id, status: deletionStatus, scheduledPurgeAt: orNull(text) }),
  ),
  personalization: or(
    record({
      defaultPersonaSlug: orNull(text),
      personaModelDefaults: or(typed<Record<string, unknown>>(), {}),
      /** Missing until the user has set any. */
      zenMusic: optional(zenPreferences),
      reader: or(record({ font: orNull(text) }), { font: null }),
      capture: or(record({ selectionEnabled: or(flag, true) }), { selectionEnabled: true }),
    }),
    {
      defaultPersonaSlug: null,
      personaModelDefaults: {},
      reader: { font: null },
      capture: { selectionEnabled: true },
    },
  ),
  /** The code with which this user can invite others. */
  referralCode: or(text, ''),
  createdAt: or(text, ''),
});
export type MeRecord = Parsed<typeof me>;

/** A field that is left out keeps its value. Null deletes the value. */
export interface PreferencesUpdate {
  displayName?: string | null;
  personalInstructions?: string | null;
  preferredLanguage?: string | null;
  deepResearchEnabled?: boolean;
  /** Replaces the whole record. */
  zenMusic?: Parsed<typeof zenPreferences>;
  readerFont?: string;
  defaultPersonaSlug?: string;
}

const deletionMilestones = {
  requestId: id,
  requestedAt: or(text, ''),
  scheduledPurgeAt: text,
  completedAt: orNull(text),
  publicStatusUrl: optional(text),
};
const deletionRequest = record({
  ...deletionMilestones,
  status: deletionStatus,
  cancellableUntil: or(text, ''),
  processingStartedAt: orNull(text),
  cancelledAt: orNull(text),
  /** The records that are kept after the deletion, such as "financial_ledger". */
  retainedRecordCategories: or(listOf(text), []),
});
export type AccountDeletionRequest = Parsed<typeof deletionRequest>;

interface DeletionConsent {
  acknowledgeSubscriptionNotice: true;
}

export const accountOperations = {
  getMe: { response: me },
  updateMyPreferences: { body: typed<PreferencesUpdate>(), response: me },
  /** Given to the user as a file, without changes. */
  exportMyAccountData: { response: typed<unknown>() },

  getCurrentAccountDeletionRequest: { response: nullable(deletionRequest), nullOn404: true },
  createAccountDeletionRequest: {
    body: typed<DeletionConsent & { password: string }>(),
    response: deletionRequest,
  },
  createAppleAccountDeletionRequest: {
    body: typed<DeletionConsent & ProviderProof>(),
    response: deletionRequest,
  },
  createGoogleAccountDeletionRequest: {
    body: typed<DeletionConsent & ProviderProof>(),
    response: deletionRequest,
  },
  cancelAccountDeletionRequest: { response: deletionRequest },
  /** The part that is visible to everyone who knows the ID of the request. */
  getPublicAccountDeletionStatus: { response: record({ ...deletionMilestones, status: text }) },
} satisfies DomainOperations;
