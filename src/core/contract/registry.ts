/** The version of the server contract that this registry describes. */
export const OPERATION_CONTRACT_VERSION = '1.25.0';

/**
 * The names are lower case, and the type check accepts no other spelling, so "GET" is rejected.
 * Each member has one helper below: `get` and `head` come from `read`, the others from `write`.
 * That choice sets the starting values of `replay` and `cacheProfile`, so a new method also needs
 * a decision about which of the two groups it belongs to.
 */
export type OperationMethod = 'get' | 'post' | 'put' | 'patch' | 'delete' | 'head';

/** A server operation. Only method and path are sent; the other fields decide how the app sends the request. */
export interface OperationDefinition<Path extends string = string> {
  /**
   * Set by the helper that builds the entry, and not open to change in the columns. It is needed
   * to tell operations apart, because several share a path: `getNote`, `updateNote` and
   * `deleteNote` all have "/api/v1/notes/{id}" and differ only in "get", "patch" and "delete". A
   * lookup by path alone would confuse them.
   */
  method: OperationMethod;
  /** A placeholder such as "{name}" matches a whole segment, or the part before a fixed file extension. */
  path: Path;
  /**
   * "required" unless an entry says otherwise. The path does not decide this: `listPublicComments`
   * lies under "/api/v1/public/" but is "optional", while `login` and `refreshToken` lie outside
   * it and are "none". Read this field instead of testing the path for a prefix.
   */
  auth: 'required' | 'optional' | 'none';
  /**
   * Has to agree with the two profile fields below. In the table, "binary" comes with a
   * `binaryProfile`, "ui-message-stream" with the `streamProfile` "ui_message_stream_v1", and
   * "resumable-sse" with "resumable_sse"; JSON entries leave both profiles null. The type does not
   * link the fields, so an entry that sets only one of them still compiles. Change them together.
   */
  transport: 'json' | 'binary' | 'ui-message-stream' | 'resumable-sse';
  /** Whether the app may retry the request automatically. */
  replay: 'safe-read' | 'contract-idempotent' | 'never-automatic';
  /**
   * An entry in the table is not by itself a sign that the operation can be used, so look here
   * before relying on one. The poll operations, `listPublicEbooks` and both video progress
   * operations are "contract_only_runtime_pending", and `issuePageCaptureDescriptor` is
   * "contract_verification_required". Operations that belong together, such as reading and saving
   * the video progress, carry the same status, so check the partner when you change one.
   */
  runtimeStatus: 'available' | 'contract_only_runtime_pending' | 'contract_verification_required';
  /**
   * Reads start with "private_ephemeral_default" and writes with
   * "never_cache_mutation_result_unless_feature_allows"; in the table, only reads replace their
   * starting value. The profiles that begin with "public_" are used only where `auth` is "none" or
   * "optional", so a result that requires a signed-in user does not get one. The reverse does not
   * hold: `getHealth` has `auth` "none" and still keeps the private default. A public profile must
   * therefore be written out in the entry.
   */
  cacheProfile:
    | 'never_cache_mutation_result_unless_feature_allows'
    | 'private_ephemeral_default'
    | 'private_no_store_screen_memory_only'
    | 'public_http_cache'
    | 'public_etag_lkg'
    | 'public_cache_control_lkg'
    | 'public_no_store';
  /**
   * Belongs to the single operation, not to the resource or to `auth`. For research jobs,
   * `createResearchJob` is "compute", while reading, renaming or deleting a job is "content".
   * `forgotPassword` needs no sign-in but stays "first_party_only", since the helpers do not
   * derive one column from another. In the table, "public_anonymous" is found only on reads whose
   * `auth` is "none" or "optional".
   */
  billingClass: 'first_party_only' | 'content' | 'public_anonymous' | 'compute' | 'account';
  /**
   * Null for operations that do not stream. The helpers always write the null, so code can compare
   * with null and need not handle a missing field. The spelling differs from `transport`:
   * `streamMessagingEvents` has the transport "resumable-sse" with hyphens but the profile
   * "resumable_sse" with underscores, so comparing the two strings directly never matches.
   */
  streamProfile: 'ui_message_stream_v1' | 'resumable_sse' | null;
  /**
   * Null unless `transport` is "binary", and then it tells which kind of file is expected. It can
   * differ for the same path: `headNotesExportContent` and `downloadNotesExportContent` share one
   * path, but the first has "notes_zip_head" and the second "notes_zip_range". Choose the handling
   * by this value, not by the path. Captions are in this group too, although their content is
   * text.
   */
  binaryProfile:
    | 'webvtt_caption'
    | 'notes_zip_head'
    | 'notes_zip_range'
    | 'messaging_attachment_range'
    | 'inbox_one_shot_download'
    | 'content_addressed_png'
    | 'public_pdf'
    | 'public_svg'
    | null;
}

/**
 * What an entry may set besides its path. `method` and `path` are left out because the columns are
 * spread last and would otherwise replace the values given by the helper. All fields are optional,
 * so an entry names only what differs from the defaults. To keep a default, leave the key out: a
 * key that is present with the value undefined would still overwrite it in the spread.
 */
type Columns = Partial<Omit<OperationDefinition, 'method' | 'path'>>;

/**
 * The values shared by reads and writes. `replay` and `cacheProfile` are missing because they
 * depend on which of the two helpers is used. An entry that forgets `auth` ends up with
 * "required", so access without sign-in has to be stated. Changing a value here changes all
 * entries that do not set that column themselves. Without `as const`, "required" would widen to a
 * plain string, and the objects built below would no longer fit `OperationDefinition`.
 */
const DEFAULTS = {
  auth: 'required',
  transport: 'json',
  runtimeStatus: 'available',
  billingClass: 'first_party_only',
  streamProfile: null,
  binaryProfile: null,
} as const;

/**
 * Works in two steps: the first call fixes the method, the second builds one entry. The second
 * function has its own type parameter, so each call keeps its exact path as a literal type. Later
 * spreads win, which is why the columns come last. For `getWikiPage`, the result is `auth`
 * "optional" and `billingClass` "content" from the columns, `replay` "safe-read" and
 * `cacheProfile` "private_ephemeral_default" from here, and `transport` "json" from `DEFAULTS`.
 * Moving `...columns` up would silently undo the overrides.
 */
const read =
  (method: OperationMethod) =>
  <Path extends string>(path: Path, columns: Columns = {}): OperationDefinition<Path> => ({
    ...DEFAULTS,
    method,
    path,
    replay: 'safe-read',
    cacheProfile: 'private_ephemeral_default',
    ...columns,
  });

/**
 * Built like `read`, but starts from the cautious side: repeating a write could carry it out
 * twice, so a retry has to be allowed in the entry with "contract-idempotent". `createNote` does
 * this and ends up with that `replay`, while its `cacheProfile` and `auth` keep their defaults.
 * `createPersona` sets only `billingClass` and so stays "never-automatic". Add the override only
 * when the server contract promises that a repeated request has no second effect.
 */
const write =
  (method: OperationMethod) =>
  <Path extends string>(path: Path, columns: Columns = {}): OperationDefinition<Path> => ({
    ...DEFAULTS,
    method,
    path,
    replay: 'never-automatic',
    cacheProfile: 'never_cache_mutation_result_unless_feature_allows',
    ...columns,
  });

/**
 * Also used for the long-lived event streams, such as `streamMessagingEvents`. These change
 * `transport` and `streamProfile` but keep "safe-read", so the replay value alone does not show
 * whether a response ends by itself.
 */
const get = read('get');
/**
 * Used for `headNotesExportContent` only. That entry has the same path as
 * `downloadNotesExportContent`, so the two can be told apart only by method. As the helper comes
 * from `read`, the request counts as "safe-read" like the download.
 */
const head = read('head');
/**
 * Not every POST changes data in an obvious way: `searchNotes` is a search, but because it is
 * built here it is "never-automatic" and gets the cache profile of a write. The helper judges by
 * method alone. Whether a POST may be repeated differs even between similar operations:
 * `signInWithApple` is "contract-idempotent", `login` is not.
 */
const post = write('post');
/**
 * HTTP defines PUT as idempotent, but this helper does not rely on that.
 * `blockPublicCommentAuthor` and `putPollResponse` allow a repeat explicitly, while `likeComment`
 * and `registerPushDevice` keep "never-automatic". Do not conclude from the method that a retry is
 * allowed; read `replay`.
 */
const put = write('put');
/**
 * None of the PATCH entries sets `replay`, so they all stay "never-automatic". After a failed
 * update, such as `updateNote`, the app must leave the next attempt to an explicit action. Some
 * entries change `billingClass`, for example `updateConversation` with "content".
 */
const patch = write('patch');
/**
 * Shortened because `delete` is a reserved word and cannot name a constant; the method itself is
 * still "delete". As with `put`, a repeat is not allowed by default, although HTTP defines DELETE
 * as idempotent. `unblockPublicCommentAuthor` allows it, matching `blockPublicCommentAuthor`,
 * which has the same path with PUT. Several deletes act on a whole collection, for example
 * `deleteAllConversations`, whose path differs from that of `deleteConversation` only by the
 * missing ID segment.
 */
const del = write('delete');

/**
 * All operations that the app may call, sorted by ID. When several match a path equally well, the first one is used.
 */
export const OPERATION_DEFINITIONS = {
  acknowledgeNotesContextBundleRedaction: post(
    '/api/v1/notes/context-bundles/{bundleId}/acknowledge-redaction',
  ),
  approveWebQrLoginChallenge: post('/api/v1/auth/web-qr/challenges/{transactionId}/approve', {
    replay: 'contract-idempotent',
  }),
  archiveAllMessagingConversations: post('/api/v1/messaging/archive-all'),
  archiveInboxThread: post('/api/v1/inbox/threads/{threadId}/archive'),
  blockMessagingPeer: post('/api/v1/messaging/conversations/{conversationRef}/block'),
  blockPublicCommentAuthor: put('/api/v1/engagement/comments/{commentId}/author-block', {
    replay: 'contract-idempotent',
  }),
  cancelAccountDeletionRequest: del('/api/v1/account/deletion-requests/current'),
  cancelNotesAskAiConfirmation: post('/api/v1/notes/ask-ai-actions/{clientActionId}/cancel'),
  cancelResearchJob: post('/api/v1/research/jobs/{researchJobId}/cancel', { billingClass: 'content' }),
  clearMessagingConversationForCaller: post('/api/v1/messaging/conversations/{conversationRef}/clear'),
  completeAttachmentUpload: post('/api/v1/attachments/{attachmentId}/complete', {
    replay: 'contract-idempotent',
    billingClass: 'content',
  }),
  completeInboxAttachmentUpload: post('/api/v1/inbox/attachments/{attachmentId}/complete'),
  completeMessagingAttachmentUpload: post('/api/v1/messaging/attachments/{attachmentId}/complete'),
  completeMessagingAvatarUpload: post('/api/v1/messaging/profile/avatar-uploads/{assetId}/complete'),
  continueConversationShare: post('/api/v1/public/chat/{shareId}/continue', { billingClass: 'content' }),
  createAccountDeletionRequest: post('/api/v1/account/deletion-requests'),
  createAppleAccountDeletionRequest: post('/api/v1/account/deletion-requests/apple', {
    replay: 'contract-idempotent',
  }),
  createAttachmentUploadIntent: post('/api/v1/attachments/upload-intents', { billingClass: 'content' }),
  createComment: post('/api/v1/engagement/comments', { replay: 'contract-idempotent' }),
  createConversation: post('/api/v1/conversations', { billingClass: 'content' }),
  createGoogleAccountDeletionRequest: post('/api/v1/account/deletion-requests/google', {
    replay: 'contract-idempotent',
  }),
  createInboxAttachmentUploadIntent: post('/api/v1/inbox/attachments/upload-intents'),
  createInboxMessage: post('/api/v1/inbox/threads/{threadId}/messages'),
  createInboxThread: post('/api/v1/inbox/threads'),
  createMessagingAttachmentUploadIntent: post('/api/v1/messaging/attachments/upload-intents'),
  createMessagingAudioTranscription: post('/api/v1/messaging/attachments/{attachmentId}/transcriptions', {
    replay: 'contract-idempotent',
  }),
  createMessagingAvatarUploadIntent: post('/api/v1/messaging/profile/avatar-upload-intents'),
  createMessagingForwardDraft: post(
    '/api/v1/messaging/conversations/{conversationRef}/messages/{messageId}/forward-drafts',
  ),
  createMessagingMessageTranslation: post(
    '/api/v1/messaging/conversations/{conversationRef}/messages/{messageId}/translations',
  ),
  createMessagingReplyDraft: post('/api/v1/messaging/conversations/{conversationRef}/reply-drafts'),
  createMessagingSupportConversation: post('/api/v1/messaging/conversations/support'),
  createMyApiKey: post('/api/v1/account/api-keys', { replay: 'contract-idempotent' }),
  createMyFederatedWebPasswordEnrollmentChallenge: post(
    '/api/v1/me/password-enrollment/federated-web/challenges',
    { replay: 'contract-idempotent' },
  ),
  createNativePlaybackGrant: post('/api/v1/media/native-playback-grants', { replay: 'contract-idempotent' }),
  createNote: post('/api/v1/notes', { replay: 'contract-idempotent' }),
  createNotesAskAiDraft: post('/api/v1/notes/ask-ai-drafts'),
  createNotesExport: post('/api/v1/notes/exports'),
  createPeerMessagingConversation: post('/api/v1/messaging/conversations/peer'),
  createPersona: post('/api/v1/personas', { billingClass: 'content' }),
  createResearchJob: post('/api/v1/research/jobs', {
    replay: 'contract-idempotent',
    billingClass: 'compute',
  }),
  decideAttachmentProcessing: post('/api/v1/attachments/{attachmentId}/processing-decisions', {
    billingClass: 'compute',
  }),
  deleteAllConversations: del('/api/v1/conversations', { billingClass: 'content' }),
  deleteAttachment: del('/api/v1/attachments/{attachmentId}', { billingClass: 'content' }),
  deleteComment: del('/api/v1/engagement/comments/{commentId}'),
  deleteCommentFavorite: del('/api/v1/notes/comment-favorites'),
  deleteConversation: del('/api/v1/conversations/{conversationId}', { billingClass: 'content' }),
  deleteInboxAttachmentDraft: del('/api/v1/inbox/attachments/{attachmentId}'),
  deleteMessageFavorite: del('/api/v1/notes/message-favorites'),
  deleteMessagingAttachmentDraft: del('/api/v1/messaging/attachments/{attachmentId}'),
  deleteNote: del('/api/v1/notes/{id}'),
  deleteResearchJob: del('/api/v1/research/jobs/{researchJobId}', { billingClass: 'content' }),
  denyWebQrLoginChallenge: post('/api/v1/auth/web-qr/challenges/{transactionId}/deny', {
    replay: 'contract-idempotent',
  }),
  digestConversation: post('/api/v1/conversations/{conversationId}/digest', { billingClass: 'compute' }),
  discardNotesContextBundle: del('/api/v1/notes/context-bundles/{bundleId}'),
  distillPersonaDescription: post('/api/v1/personas/distill-description', { billingClass: 'compute' }),
  downloadConversationSharePdf: get('/s/chat/{shareId}/pdf', {
    auth: 'none',
    cacheProfile: 'public_http_cache',
    billingClass: 'public_anonymous',
    transport: 'binary',
    binaryProfile: 'public_pdf',
  }),
  downloadInboxAttachment: get('/api/v1/inbox/attachments/{attachmentId}/download', {
    transport: 'binary',
    binaryProfile: 'inbox_one_shot_download',
  }),
  downloadMessagingAttachment: get('/api/v1/messaging/attachments/{attachmentId}/download', {
    transport: 'binary',
    binaryProfile: 'messaging_attachment_range',
  }),
  downloadNotesExportContent: get('/api/v1/notes/export-download-sessions/{sessionId}/content', {
    transport: 'binary',
    binaryProfile: 'notes_zip_range',
  }),
  exportMyAccountData: get('/api/v1/account/export'),
  forgotPassword: post('/api/v1/auth/password/forgot', { auth: 'none' }),
  getAttachment: get('/api/v1/attachments/{attachmentId}', { billingClass: 'content' }),
  getAuthCapabilities: get('/api/v1/auth/capabilities', {
    auth: 'none',
    cacheProfile: 'public_no_store',
    billingClass: 'public_anonymous',
  }),
  getConversation: get('/api/v1/conversations/{conversationId}', { billingClass: 'content' }),
  getConversationShareCard: get('/s/chat/{shareId}', {
    auth: 'none',
    cacheProfile: 'public_http_cache',
    billingClass: 'public_anonymous',
  }),
  getConversationShareQrCode: get('/s/chat/{shareId}/qr.svg', {
    auth: 'none',
    cacheProfile: 'public_http_cache',
    billingClass: 'public_anonymous',
    transport: 'binary',
    binaryProfile: 'public_svg',
  }),
  getCreditBalance: get('/api/v1/credits/balance', { billingClass: 'account' }),
  getCurrentAccountDeletionRequest: get('/api/v1/account/deletion-requests/current'),
  getEbookPublisherDocument: get('/api/v1/ebooks/{editionSlug}/publisher-documents/{documentKey}', {
    cacheProfile: 'private_no_store_screen_memory_only',
  }),
  getEbookReadingChapter: get('/api/v1/ebooks/{slug}/reading/{n}', {
    auth: 'optional',
    billingClass: 'content',
  }),
  getEbookReadingIndex: get('/api/v1/ebooks/{slug}/reading', { auth: 'optional', billingClass: 'content' }),
  getEngagementStats: get('/api/v1/public/engagement/stats', {
    auth: 'none',
    cacheProfile: 'public_http_cache',
    billingClass: 'public_anonymous',
  }),
  getHealth: get('/health', { auth: 'none', billingClass: 'public_anonymous' }),
  getInboxLimits: get('/api/v1/inbox/limits'),
  getInboxSummary: get('/api/v1/inbox/summary'),
  getInboxThread: get('/api/v1/inbox/threads/{threadId}'),
  getLatestManagedDmDraft: get(
    '/api/v1/messaging/conversations/{conversationRef}/managed-replies/latest-draft',
  ),
  getLatestMessagingAudioTranscription: get(
    '/api/v1/messaging/attachments/{attachmentId}/transcriptions/latest',
  ),
  getManagedDmConversationState: get('/api/v1/messaging/conversations/{conversationRef}/managed-replies'),
  getManagedDmSettings: get('/api/v1/messaging/managed-replies/settings'),
  getMe: get('/api/v1/auth/me', { billingClass: 'account' }),
  getMessagingAttachment: get('/api/v1/messaging/attachments/{attachmentId}'),
  getMessagingAudioTranscription: get('/api/v1/messaging/attachment-transcriptions/{requestId}'),
  getMessagingAudioTranscriptionEstimate: get(
    '/api/v1/messaging/attachments/{attachmentId}/transcriptions/estimate',
    { cacheProfile: 'private_no_store_screen_memory_only' },
  ),
  getMessagingCapabilities: get('/api/v1/messaging/capabilities'),
  getMessagingConversation: get('/api/v1/messaging/conversations/{conversationRef}'),
  getMessagingLinkPreview: get('/api/v1/messaging/link-preview'),
  getMessagingMessageContext: get('/api/v1/messaging/conversations/{conversationRef}/messages/context'),
  getMessagingMessageTranslation: get('/api/v1/messaging/message-translations/{requestId}'),
  getMessagingPublicProfile: get('/api/v1/messaging/profiles/{profileRef}'),
  getMessagingReplyDraft: get('/api/v1/messaging/reply-drafts/{replyDraftRequestId}'),
  getMessagingSettings: get('/api/v1/messaging/settings'),
  getMessagingSummary: get('/api/v1/messaging/summary'),
  getMessagingUniqueIdAvailability: get('/api/v1/messaging/profile/unique-id-availability'),
  getNote: get('/api/v1/notes/{id}'),
  getNotesContextBundle: get('/api/v1/notes/context-bundles/{bundleId}'),
  getNotesExport: get('/api/v1/notes/exports/{exportId}'),
  getOwnMessagingProfile: get('/api/v1/messaging/profile'),
  getOwnerCapabilities: get('/api/v1/capabilities'),
  getPageChatOptions: get('/api/v1/engagement/page-chat/options', { billingClass: 'content' }),
  getPageChatSuggestions: get('/api/v1/public/engagement/page-chat/suggestions', {
    auth: 'none',
    cacheProfile: 'public_http_cache',
    billingClass: 'public_anonymous',
  }),
  getPoll: get('/api/v1/polls/{pollId}', {
    cacheProfile: 'private_no_store_screen_memory_only',
    runtimeStatus: 'contract_only_runtime_pending',
  }),
  getPremiumVideoCaptions: get('/api/v1/media/premium-captions/{videoId}/{language}.vtt', {
    transport: 'binary',
    binaryProfile: 'webvtt_caption',
  }),
  getProductVersion: get('/api/v1/public/version', {
    auth: 'none',
    cacheProfile: 'public_cache_control_lkg',
    billingClass: 'public_anonymous',
  }),
  getPublicAccountDeletionStatus: get('/api/v1/public/account-deletion-requests/{requestId}', {
    auth: 'none',
    billingClass: 'public_anonymous',
  }),
  getPublicConversationShare: get('/api/v1/public/chat/{shareId}', {
    auth: 'none',
    cacheProfile: 'public_http_cache',
    billingClass: 'public_anonymous',
  }),
  getPublicEbookToc: get('/api/v1/public/ebooks/{slug}/toc', {
    auth: 'none',
    cacheProfile: 'public_http_cache',
    billingClass: 'public_anonymous',
  }),
  getPublicMessagingAvatar: get('/api/v1/public/messaging/avatars/{assetId}/{sha256}.png', {
    auth: 'none',
    cacheProfile: 'public_http_cache',
    billingClass: 'public_anonymous',
    transport: 'binary',
    binaryProfile: 'content_addressed_png',
  }),
  getPublicMessagingProfileByUniqueId: get('/api/v1/public/messaging/profiles/{uniqueId}', {
    auth: 'none',
    cacheProfile: 'public_http_cache',
    billingClass: 'public_anonymous',
  }),
  getPublicRuntimeConfig: get('/api/v1/config/public', {
    auth: 'none',
    cacheProfile: 'public_etag_lkg',
    billingClass: 'public_anonymous',
  }),
  getPublicVideoCaptions: get('/api/v1/public/videos/{videoId}/captions/{language}.vtt', {
    auth: 'none',
    cacheProfile: 'public_http_cache',
    billingClass: 'public_anonymous',
    transport: 'binary',
    binaryProfile: 'webvtt_caption',
  }),
  getPublicWikiSummary: get('/api/v1/public/wiki/summary', {
    auth: 'none',
    cacheProfile: 'public_http_cache',
    billingClass: 'public_anonymous',
  }),
  getPushPreferences: get('/api/v1/push/preferences'),
  getReferralSummary: get('/api/v1/referrals/me', { billingClass: 'account' }),
  getRegisterUniqueIdAvailability: get('/api/v1/auth/unique-id-availability', { auth: 'none' }),
  getResearchJob: get('/api/v1/research/jobs/{researchJobId}', { billingClass: 'content' }),
  getResearchReport: get('/api/v1/research/jobs/{researchJobId}/report', { billingClass: 'content' }),
  getScripturePage: get('/api/v1/public/scriptures/{slug}', {
    auth: 'none',
    cacheProfile: 'public_http_cache',
    billingClass: 'public_anonymous',
  }),
  getScriptureReaderDocument: get('/api/v1/scriptures/{slug}/reader', {
    cacheProfile: 'private_no_store_screen_memory_only',
  }),
  getVideoArchiveScript: get('/api/v1/videos/{youtubeVideoId}/script', {
    cacheProfile: 'private_no_store_screen_memory_only',
  }),
  getVideoProgressBatch: get('/api/v1/videos/progress', { runtimeStatus: 'contract_only_runtime_pending' }),
  getWikiPage: get('/api/v1/wiki/pages/{slug}', { auth: 'optional', billingClass: 'content' }),
  getWikiPageGraph: get('/api/v1/wiki/pages/{slug}/graph', { auth: 'optional', billingClass: 'content' }),
  getZenMusicPlaylist: get('/api/v1/public/zen-music/playlist', {
    auth: 'none',
    cacheProfile: 'public_http_cache',
    billingClass: 'public_anonymous',
  }),
  getZenMusicPlaylistStatus: get('/api/v1/public/zen-music/status', {
    auth: 'none',
    cacheProfile: 'public_http_cache',
    billingClass: 'public_anonymous',
  }),
  headNotesExportContent: head('/api/v1/notes/export-download-sessions/{sessionId}/content', {
    transport: 'binary',
    binaryProfile: 'notes_zip_head',
  }),
  hideMessagingMessageForCaller: post(
    '/api/v1/messaging/conversations/{conversationRef}/messages/{messageId}/hide',
  ),
  inspectWebQrLoginChallenge: get('/api/v1/auth/web-qr/challenges/{transactionId}/inspection', {
    cacheProfile: 'private_no_store_screen_memory_only',
  }),
  issuePageCaptureDescriptor: post('/api/v1/notes/capture-descriptors/page', {
    runtimeStatus: 'contract_verification_required',
  }),
  likeComment: put('/api/v1/engagement/comments/{commentId}/like'),
  linkMyAppleAuthIdentity: post('/api/v1/me/auth-identities/apple/link', { replay: 'contract-idempotent' }),
  linkMyGoogleAuthIdentity: post('/api/v1/me/auth-identities/google/link', { replay: 'contract-idempotent' }),
  listCommentReplies: get('/api/v1/public/engagement/comments/{commentId}/replies', {
    auth: 'optional',
    cacheProfile: 'public_http_cache',
    billingClass: 'public_anonymous',
  }),
  listConversations: get('/api/v1/conversations', { billingClass: 'content' }),
  listCreditTransactions: get('/api/v1/credits/transactions', { billingClass: 'account' }),
  listInboxMessages: get('/api/v1/inbox/threads/{threadId}/messages'),
  listInboxThreads: get('/api/v1/inbox/threads'),
  listMessages: get('/api/v1/conversations/{conversationId}/messages', { billingClass: 'content' }),
  listMessagingContacts: get('/api/v1/messaging/contacts'),
  listMessagingConversations: get('/api/v1/messaging/conversations'),
  listMessagingMessages: get('/api/v1/messaging/conversations/{conversationRef}/messages'),
  listModels: get('/api/v1/models', { billingClass: 'content' }),
  listMyApiKeys: get('/api/v1/account/api-keys'),
  listMyAuthIdentities: get('/api/v1/me/auth-identities', {
    cacheProfile: 'private_no_store_screen_memory_only',
  }),
  listMyAuthMethods: get('/api/v1/me/auth-methods', { cacheProfile: 'private_no_store_screen_memory_only' }),
  listMyWebSessions: get('/api/v1/me/web-sessions', { cacheProfile: 'private_no_store_screen_memory_only' }),
  listNotes: get('/api/v1/notes'),
  listNotesExports: get('/api/v1/notes/exports'),
  listPageChatConversationMessages: get(
    '/api/v1/engagement/page-chat/conversations/{conversationId}/messages',
    { billingClass: 'content' },
  ),
  listPageChatConversations: get('/api/v1/engagement/page-chat/conversations', { billingClass: 'content' }),
  listPersonas: get('/api/v1/personas', { billingClass: 'content' }),
  listPublicComments: get('/api/v1/public/engagement/comments', {
    auth: 'optional',
    cacheProfile: 'public_http_cache',
    billingClass: 'public_anonymous',
  }),
  listPublicEbooks: get('/api/v1/public/ebooks', {
    auth: 'none',
    cacheProfile: 'public_etag_lkg',
    billingClass: 'public_anonymous',
    runtimeStatus: 'contract_only_runtime_pending',
  }),
  listPublicVideos: get('/api/v1/public/videos', {
    auth: 'none',
    cacheProfile: 'public_http_cache',
    billingClass: 'public_anonymous',
  }),
  listResearchJobs: get('/api/v1/research/jobs', { billingClass: 'content' }),
  listScripturePages: get('/api/v1/public/scriptures', {
    auth: 'none',
    cacheProfile: 'public_http_cache',
    billingClass: 'public_anonymous',
  }),
  listWikiPages: get('/api/v1/wiki/pages', { auth: 'optional', billingClass: 'content' }),
  login: post('/api/v1/auth/login', { auth: 'none' }),
  logout: post('/api/v1/auth/logout'),
  markAllInboxRead: post('/api/v1/inbox/read-all'),
  markInboxThreadRead: post('/api/v1/inbox/threads/{threadId}/read'),
  markMessagingConversationRead: post('/api/v1/messaging/conversations/{conversationRef}/read'),
  markMessagingConversationUnread: post('/api/v1/messaging/conversations/{conversationRef}/unread'),
  pinMessagingConversation: post('/api/v1/messaging/conversations/{conversationRef}/pin'),
  putCommentFavorite: put('/api/v1/notes/comment-favorites'),
  putMessageFavorite: put('/api/v1/notes/message-favorites'),
  putPollResponse: put('/api/v1/polls/{pollId}/response', {
    replay: 'contract-idempotent',
    runtimeStatus: 'contract_only_runtime_pending',
  }),
  readAllMessagingConversations: post('/api/v1/messaging/read-all'),
  recallMessagingMessage: post(
    '/api/v1/messaging/conversations/{conversationRef}/messages/{messageId}/recall',
  ),
  recordContentEngagementEvents: post('/api/v1/engagement/events', { auth: 'optional' }),
  recoverMissingConversation: post('/api/v1/conversations/recover-missing', {
    replay: 'contract-idempotent',
    billingClass: 'content',
  }),
  redeemCreditRewardToken: post('/api/v1/credits/redeem'),
  redeemNotesExport: post('/api/v1/notes/exports/{exportId}/redeem'),
  refreshToken: post('/api/v1/auth/refresh', { auth: 'none' }),
  register: post('/api/v1/auth/register', { auth: 'none' }),
  registerPushDevice: put('/api/v1/push/devices'),
  reportComment: post('/api/v1/engagement/comments/{commentId}/report'),
  reportPeerMessagingMessage: post('/api/v1/messaging/conversations/{conversationRef}/reports'),
  requestMyPasswordEnrollment: post('/api/v1/me/password-enrollment', { replay: 'contract-idempotent' }),
  resendVerification: post('/api/v1/auth/resend-verification', { auth: 'none' }),
  resetPassword: post('/api/v1/auth/password/reset', { auth: 'none' }),
  resolveMessagingSourceFocus: get('/api/v1/notes/source-focus'),
  resolveNoteSource: get('/api/v1/notes/{id}/source'),
  restoreNote: post('/api/v1/notes/{id}/restore'),
  revokeMyApiKey: del('/api/v1/account/api-keys/{keyId}'),
  revokeMyWebSession: del('/api/v1/me/web-sessions/{sessionRef}'),
  searchMessagingConversationMessages: get(
    '/api/v1/messaging/conversations/{conversationRef}/messages/search',
  ),
  searchMessagingDirectoryExact: get('/api/v1/messaging/directory/search'),
  searchMessagingMessages: get('/api/v1/messaging/messages/search'),
  searchNotes: post('/api/v1/notes/search'),
  sendMessage: post('/api/v1/conversations/{conversationId}/messages', {
    replay: 'contract-idempotent',
    billingClass: 'compute',
    transport: 'ui-message-stream',
    streamProfile: 'ui_message_stream_v1',
  }),
  sendMessagingMessage: post('/api/v1/messaging/conversations/{conversationRef}/messages'),
  sendPageChatMessage: post('/api/v1/engagement/page-chat/messages', {
    billingClass: 'compute',
    transport: 'ui-message-stream',
    streamProfile: 'ui_message_stream_v1',
  }),
  sendStudyConversationMessage: post('/api/v1/study-conversations/{conversationId}/messages', {
    replay: 'contract-idempotent',
    billingClass: 'compute',
    transport: 'ui-message-stream',
    streamProfile: 'ui_message_stream_v1',
  }),
  setMessagingConversationArchive: post('/api/v1/messaging/conversations/{conversationRef}/archive'),
  setMessagingConversationMute: post('/api/v1/messaging/conversations/{conversationRef}/mute'),
  shareConversation: post('/api/v1/conversations/{conversationId}/share', { billingClass: 'content' }),
  signInWithApple: post('/api/v1/auth/apple/sign-in', { auth: 'none', replay: 'contract-idempotent' }),
  signInWithGoogle: post('/api/v1/auth/google/sign-in', { auth: 'none', replay: 'contract-idempotent' }),
  streamAttachmentStatuses: get('/api/v1/attachments/status-stream', {
    billingClass: 'content',
    transport: 'resumable-sse',
    streamProfile: 'resumable_sse',
  }),
  streamMessagingEvents: get('/api/v1/messaging/events', {
    transport: 'resumable-sse',
    streamProfile: 'resumable_sse',
  }),
  streamResearchJobEvents: get('/api/v1/research/jobs/{researchJobId}/events', {
    billingClass: 'content',
    transport: 'resumable-sse',
    streamProfile: 'resumable_sse',
  }),
  suggestPersonaCopy: post('/api/v1/personas/suggest-copy', {
    replay: 'contract-idempotent',
    billingClass: 'compute',
  }),
  unblockMessagingPeer: post('/api/v1/messaging/conversations/{conversationRef}/unblock'),
  unblockPublicCommentAuthor: del('/api/v1/engagement/comments/{commentId}/author-block', {
    replay: 'contract-idempotent',
  }),
  unlikeComment: del('/api/v1/engagement/comments/{commentId}/like'),
  unlinkMyAppleAuthIdentity: post('/api/v1/me/auth-identities/apple/unlink', {
    replay: 'contract-idempotent',
  }),
  unlinkMyGoogleAuthIdentity: post('/api/v1/me/auth-identities/google/unlink', {
    replay: 'contract-idempotent',
  }),
  unpinMessagingConversation: post('/api/v1/messaging/conversations/{conversationRef}/unpin'),
  unregisterPushDevice: del('/api/v1/push/devices/{installId}'),
  updateComment: patch('/api/v1/engagement/comments/{commentId}'),
  updateConversation: patch('/api/v1/conversations/{conversationId}', { billingClass: 'content' }),
  updateManagedDmConversationState: patch(
    '/api/v1/messaging/conversations/{conversationRef}/managed-replies',
  ),
  updateManagedDmSettings: patch('/api/v1/messaging/managed-replies/settings'),
  updateMessagingSettings: patch('/api/v1/messaging/settings'),
  updateMyPreferences: patch('/api/v1/me/preferences', { billingClass: 'account' }),
  updateNote: patch('/api/v1/notes/{id}'),
  updateOwnMessagingProfile: patch('/api/v1/messaging/profile'),
  updatePersona: patch('/api/v1/personas/{slug}', { billingClass: 'content' }),
  updatePushPreferences: patch('/api/v1/push/preferences'),
  updateResearchJob: patch('/api/v1/research/jobs/{researchJobId}', { billingClass: 'content' }),
  upsertVideoProgress: put('/api/v1/videos/{videoId}/progress', {
    runtimeStatus: 'contract_only_runtime_pending',
  }),
  verifyEmail: post('/api/v1/auth/verify-email', { auth: 'none' }),
  withdrawPollResponse: del('/api/v1/polls/{pollId}/response', {
    runtimeStatus: 'contract_only_runtime_pending',
  }),
} satisfies Record<string, OperationDefinition>;

/**
 * The union of the exact keys of the table, such as "getNote" or "listWikiPages". This works
 * because the table is checked with `satisfies`, which keeps its own type; a declaration as
 * `Record<string, OperationDefinition>` would turn this into plain string, and misspelled IDs
 * would compile. Adding an entry extends the union by itself. The records for videos, credits,
 * wiki and music use the same IDs as keys, for example `getCreditBalance`, so rename an ID in both
 * places. Of the columns, only the path keeps its literal type; the others have the full unions of
 * `OperationDefinition`.
 */
export type OperationId = keyof typeof OPERATION_DEFINITIONS;
