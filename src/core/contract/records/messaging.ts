import type { PresignedUploadTarget } from '../attachmentUpload';
import { flag, number, oneOf, optional, or, type Read, type Reader, record, text, typed } from '../read';
import type { DomainOperations } from '../serverOperations';

const uploadTarget: Reader<PresignedUploadTarget> = record({
  url: text,
  method: text,
  expiresAt: text,
  requiredHeaders: typed<Record<string, string>>(),
});

const attachment = record({
  id: text,
  kind: oneOf('image', 'audio', 'file'),
  filename: or(text, ''),
  contentType: text,
  sizeBytes: number,
  /** Of a recording. */
  durationMs: optional(number),
  state: optional(text),
  availability: or(text, 'pending'),
  downloadable: or(flag, false),
});
export type MessagingAttachment = Read<typeof attachment>;

/** What the app declares of a file before it sends the bytes. */
export interface MessagingAttachmentDraft {
  conversationRef: string;
  clientAttachmentId: string;
  filename: string;
  contentType: string;
  sizeBytes: number;
  sha256Base64: string;
}

const settings = record({
  /** Who may begin a conversation: anyone, or only people who already share one with the user. */
  initialDmAccess: oneOf('open', 'nobody'),
});
export type MessagingSettings = Read<typeof settings>;
export type InitialDmAccess = MessagingSettings['initialDmAccess'];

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

export const messagingOperations = {
  createMessagingAttachmentUploadIntent: {
    body: typed<MessagingAttachmentDraft>(),
    /** A repeat under the same key names the same attachment, and a target that is good from then on. */
    answer: record({ attachment, upload: uploadTarget }),
  },

  getMessagingSummary: { answer: record({ totalUnreadConversations: number }) },
  getMessagingSettings: { answer: settings },
  updateMessagingSettings: { body: typed<MessagingSettings>(), answer: settings },

  getManagedDmSettings: { answer: typed<ManagedDmSettings>() },
  updateManagedDmSettings: { body: typed<ManagedDmSettingsUpdate>(), answer: typed<ManagedDmSettings>() },
  getManagedDmConversationState: { answer: typed<unknown>() },
  updateManagedDmConversationState: { body: typed<{ paused: boolean }>(), answer: typed<unknown>() },
  getLatestManagedDmDraft: { answer: typed<unknown>() },
} satisfies DomainOperations;
