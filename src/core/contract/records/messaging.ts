import type { PresignedUploadTarget } from '../attachmentUpload';
import {
  cursor,
  filename,
  flag,
  INVALID,
  id,
  listOf,
  name,
  nullable,
  number,
  oneOf,
  optional,
  or,
  orNull,
  type Parsed,
  type Parser,
  record,
  text,
  typed,
} from '../parsers';
import type { DomainOperations } from './operationRecords';

const uploadTarget: Parser<PresignedUploadTarget> = record({
  url: text,
  method: text,
  expiresAt: text,
  requiredHeaders: typed<Record<string, string>>(),
});

/** An unknown kind is treated as a file. */
const attachmentKind: Parser<'image' | 'audio' | 'file'> = (value) => {
  const known = oneOf('image', 'audio', 'file')(value);
  return known === INVALID && typeof value === 'string' ? 'file' : known;
};

const attachment = record({
  id,
  kind: attachmentKind,
  filename,
  contentType: text,
  sizeBytes: number,
  /** Only for recordings. */
  durationMs: optional(number),
  state: optional(text),
  availability: or(text, 'pending'),
  downloadable: or(flag, false),
});
export type MessagingAttachment = Parsed<typeof attachment>;

/** What the server has to know about a file before it is uploaded. */
export interface MessagingAttachmentDraft {
  conversationRef: string;
  clientAttachmentId: string;
  filename: string;
  contentType: string;
  sizeBytes: number;
  sha256Base64: string;
}

const message = record({
  id,
  conversationRef: id,
  direction: oneOf('self', 'peer'),
  /** The content is hidden only when this is "recalled". */
  state: or(text, 'visible'),
  author: optional(record({ displayName: or(name, ''), avatarUrl: orNull(text) })),
  content: or(record({ text: or(text, '') }), { text: '' }),
  attachments: or(listOf(attachment), []),
  /** The persona that helped to write the message. */
  assistantAttribution: optional(record({ personaName: name })),
  createdAt: text,
});
export type MessagingMessage = Parsed<typeof message>;

const conversation = record({
  ref: id,
  /** A conversation with another user, or with the platform. */
  kind: oneOf('peer', 'platform'),
  title: or(name, ''),
  /** The other user. */
  counterpart: optional(
    record({ profileRef: orNull(id), displayName: or(name, ''), avatarUrl: orNull(text) }),
  ),
  unreadCount: or(number, 0),
  pinned: or(flag, false),
  muted: or(flag, false),
  archived: or(flag, false),
  blockedByMe: or(flag, false),
  canReply: or(flag, false),
  preview: orNull(text),
  previewAttachmentKind: orNull(attachmentKind),
  lastActivityAt: or(text, ''),
});
export type MessagingConversation = Parsed<typeof conversation>;

/** Oldest first. `nextCursor` loads the older messages. */
const messagePage = record({ items: listOf(message), nextCursor: cursor });

const conversationDetail = record({
  conversation,
  messages: or(listOf(message), []),
  nextCursor: cursor,
});
export type MessagingConversationDetail = Parsed<typeof conversationDetail>;

const sendResult = record({ message, conversation });
export type MessagingSendResult = Parsed<typeof sendResult>;

export interface MessageToSend {
  /** May be empty when there are attachments. */
  body: string;
  attachmentIds?: string[];
  /** Stays the same when the message is sent again. */
  clientMessageId: string;
  replyToMessageId?: string;
}

const capabilities = record({
  /** Whether the app can receive live events for an open conversation. */
  realtimeEnabled: or(flag, false),
  replyDraftEnabled: or(flag, false),
});
export type MessagingCapabilities = Parsed<typeof capabilities>;

const searchHit = record({ message, conversation });
export type MessagingSearchHit = Parsed<typeof searchHit>;

/** `contextCursor` loads the messages around the search result. */
const conversationSearchHit = record({ message, contextCursor: id });
export type MessagingConversationSearchHit = Parsed<typeof conversationSearchHit>;

const messageContext = record({
  before: or(listOf(message), []),
  focus: message,
  after: or(listOf(message), []),
});
export type MessagingMessageContext = Parsed<typeof messageContext>;

/** A user's profile as others see it. */
const publicProfile = record({
  profileRef: id,
  uniqueId: or(text, ''),
  displayNickname: or(name, ''),
  about: orNull(text),
  avatar: or(record({ url: orNull(text) }), { url: null }),
  acceptsMessages: or(flag, false),
});
export type MessagingPublicProfile = Parsed<typeof publicProfile>;

const directoryResult = record({
  /** Null when no user has exactly this email or ID. */
  profile: nullable(publicProfile),
  existingConversation: orNull(record({ ref: id, blockedByMe: or(flag, false), canReply: or(flag, false) })),
});
export type MessagingDirectoryResult = Parsed<typeof directoryResult>;

const contact = record({ conversationRef: id, profile: publicProfile });
export type MessagingContact = Parsed<typeof contact>;

const linkPreview = record({ title: optional(name), description: optional(text) });
export type MessagingLinkPreview = Parsed<typeof linkPreview>;

const newConversation = record({ conversation });

const transcription = record({
  requestId: id,
  status: text,
  transcriptText: optional(text),
  creditsCharged: optional(number),
  /** The remaining credits. */
  balanceAfter: optional(number),
});
/**
 * The text of a recording, or the progress of the transcription: "queued", "running", "succeeded", "failed" or
 * "expired".
 */
export type MessagingAudioTranscription = Parsed<typeof transcription>;

const transcriptionEstimate = record({
  attachmentId: id,
  maximumCredits: number,
  currentBalance: number,
  /** The transcription already exists and costs nothing. */
  cached: or(flag, false),
  balanceCoversMaximum: or(flag, false),
});
export type MessagingTranscriptionEstimate = Parsed<typeof transcriptionEstimate>;

const translation = record({ requestId: id, status: text, translatedText: optional(text) });
export type MessagingMessageTranslation = Parsed<typeof translation>;

const replyDraft = record({ requestId: id, status: text, draftText: optional(text) });
export type MessagingReplyDraft = Parsed<typeof replyDraft>;

/** Who can start a conversation: everyone, or only users who already share one with this user. */
export type InitialDmAccess = 'open' | 'nobody';
/** A later version of the server may have more values. */
const settings = record({ initialDmAccess: text });
export type MessagingSettings = Parsed<typeof settings>;

const hasMode = record({ mode: text });
/** Sent back with every change, so no field may be dropped. */
const schedule: Parser<{ mode: string; startLocal?: string; endLocal?: string }> = (value) =>
  hasMode(value) === INVALID ? INVALID : (value as { mode: string });

/** Replies that an AI drafts or sends on behalf of the user. */
const managedSettings = record({
  /** false, "draft_only" or "auto". Any other value is sent back unchanged. */
  mode: typed<unknown>(),
  personaSlug: orNull(text),
  modelId: orNull(id),
  schedule,
  replyCooldownSeconds: number,
  dailyCreditCap: orNull(number),
  dailyGenerationLimit: orNull(number),
  delegationAcknowledgedAt: orNull(text),
});
export type ManagedDmSettings = Parsed<typeof managedSettings>;

export type ManagedDmSettingsUpdate = Partial<Omit<ManagedDmSettings, 'delegationAcknowledgedAt'>> & {
  /** The user has agreed to the mode "auto". */
  delegationAcknowledged?: true;
};

/** The server requires a body, even if it is empty. */
const emptyBody = typed<Record<string, never>>();

export const messagingOperations = {
  createMessagingAttachmentUploadIntent: {
    body: typed<MessagingAttachmentDraft>(),
    /** A retry with the same key returns the same attachment, with a new target. */
    response: record({ attachment, upload: uploadTarget }),
  },
  completeMessagingAttachmentUpload: { body: emptyBody, response: record({ attachment }) },
  /** Only possible before the attachment is sent in a message. */
  deleteMessagingAttachmentDraft: {},

  listMessagingConversations: {
    query: typed<{
      cursor?: string;
      bucket?: 'archived';
      kind?: MessagingConversation['kind'];
      limit?: number;
    }>(),
    response: record({ items: listOf(conversation), nextCursor: cursor }),
  },
  getMessagingConversation: { response: conversationDetail },
  listMessagingMessages: { query: typed<{ cursor?: string }>(), response: messagePage },
  getMessagingCapabilities: { response: capabilities },
  sendMessagingMessage: { body: typed<MessageToSend>(), response: sendResult },

  markMessagingConversationRead: { body: typed<{ throughMessageId: string }>() },
  markMessagingConversationUnread: {},
  readAllMessagingConversations: { body: emptyBody },
  setMessagingConversationArchive: { body: typed<{ archived: boolean }>() },
  archiveAllMessagingConversations: { body: typed<{ kind: MessagingConversation['kind'] }>() },
  clearMessagingConversationForCaller: {},
  pinMessagingConversation: {},
  unpinMessagingConversation: {},
  setMessagingConversationMute: { body: typed<{ muted: boolean }>() },
  blockMessagingPeer: {},
  unblockMessagingPeer: {},
  recallMessagingMessage: {},
  hideMessagingMessageForCaller: {},
  reportPeerMessagingMessage: { body: typed<{ messageId: string; reason: string }>() },

  searchMessagingMessages: {
    query: typed<{ q: string; cursor?: string }>(),
    response: record({ items: listOf(searchHit), nextCursor: cursor }),
  },
  searchMessagingConversationMessages: {
    query: typed<{ q: string; cursor?: string }>(),
    response: record({ items: listOf(conversationSearchHit), nextCursor: cursor }),
  },
  getMessagingMessageContext: { query: typed<{ cursor: string }>(), response: messageContext },

  getMessagingPublicProfile: { response: publicProfile },
  getPublicMessagingProfileByUniqueId: { response: publicProfile },
  searchMessagingDirectoryExact: { query: typed<{ q: string }>(), response: directoryResult },
  listMessagingContacts: { response: record({ items: listOf(contact) }) },
  createPeerMessagingConversation: {
    body: typed<{ profileRef: string; body: string }>(),
    response: newConversation,
  },
  createMessagingSupportConversation: {
    body: typed<{ subject?: string; body: string }>(),
    response: newConversation,
  },
  /** Only for pages of the product itself. */
  getMessagingLinkPreview: { query: typed<{ url: string }>(), response: linkPreview },

  getMessagingAudioTranscriptionEstimate: { response: transcriptionEstimate },
  createMessagingAudioTranscription: { response: transcription },
  getMessagingAudioTranscription: { response: transcription },
  getLatestMessagingAudioTranscription: { response: transcription },
  createMessagingMessageTranslation: { body: typed<{ targetLanguage: string }>(), response: translation },
  getMessagingMessageTranslation: { response: translation },
  createMessagingReplyDraft: { body: typed<{ throughMessageId: string }>(), response: replyDraft },
  getMessagingReplyDraft: { response: replyDraft },
  createMessagingForwardDraft: {
    body: typed<{ targetConversationRef: string }>(),
    response: record({ draftText: text }),
  },

  getMessagingSummary: { response: record({ totalUnreadConversations: or(number, 0) }) },
  getMessagingSettings: { response: settings },
  updateMessagingSettings: { body: typed<MessagingSettings>(), response: settings },

  getManagedDmSettings: { response: managedSettings },
  updateManagedDmSettings: { body: typed<ManagedDmSettingsUpdate>(), response: managedSettings },
} satisfies DomainOperations;
