/*
 * Feeds a minimal response for each operation that returns data through a parser, and requires
 * that nothing in it is lost. The constants at the top are shared pieces; `SMALLEST` combines them
 * by operation ID, so a change to one piece can affect several operations. The main test takes its
 * operations from the registry, picks a parser from `OWN_PARSERS` or else `parseResponseData`, and
 * compares the result with the input. Two further tests pass entries of `SMALLEST` on to feature
 * code, to check what it makes of missing fields.
 */
import { sanitizeRuntimeOverlay } from '@/core/config/runtimeOverlay';
import { createArchiveScriptPort } from '@/core/content/archiveScript';
import { createEbookPublisherDocumentPort } from '@/core/content/ebookPublisherDocument';
import type { Invoke } from '@/core/operations/types';
import { draftOf } from '@/features/messaging/privacy/managedSettings';
import { adaptScriptureReaderDocument } from '@/features/reader/engine/ownerDocument/ownerReaders';
import { OPERATION_DEFINITIONS, type OperationId } from '../registry';
import { hasResponseData, parseResponseData } from '../serverOperations';
import type { ManagedDmSettings } from './messaging';

// The smallest responses that a correct server can send: empty lists and strings, and no field that may be missing or
// null. When you add an operation, add the fields that the app cannot do without.

const at = '2026-03-01T08:00:00Z';
/**
 * Serves both for reading the account and for the response to changed preferences. The empty
 * `reader` stands for a user without any reading settings.
 */
const me = {
  id: 'u',
  email: 'lin@quillspire.example',
  emailVerified: false,
  deepResearchEnabled: false,
  personalization: {
    personaModelDefaults: {},
    zenMusic: { enabled: true, volume: 1, skippedTrackIds: [] },
    reader: {},
    capture: { selectionEnabled: true },
  },
  referralCode: 'R',
  createdAt: at,
};
/**
 * Five operations on the user's own deletion request share this. The public status has a smaller
 * entry of its own, without `cancellableUntil` and `retainedRecordCategories`, so those two must
 * not become required there.
 */
const deletion = {
  requestId: 'd',
  status: 'pending',
  requestedAt: at,
  scheduledPurgeAt: at,
  cancellableUntil: at,
  retainedRecordCategories: [],
};
/**
 * The three ways to sign in and the refresh share this shape. It contains no refresh token, so a
 * parser that insists on one fails for all four operations.
 */
const tokens = {
  accessToken: 'a',
  expiresIn: 900,
  user: { id: 'u', email: 'lin@quillspire.example', emailVerified: false },
};
/**
 * The identity consists of its provider alone, because `linkedAt`, `authorizationState` and
 * `unlinkable` are optional. The provider has to be one of the two that the parser accepts.
 */
const authMethods = { passwordEnabled: false, identities: [{ provider: 'google' }] };

/**
 * Has no title, so a conversation without one must stay in the list. The response to creating a
 * conversation is smaller still: its ID alone.
 */
const aiConversation = { id: 'c', isPinned: false, updatedAt: at };
/**
 * A job that has just been queued: credits are reserved, but `billedCredits` and `refundedCredits`
 * are missing and become null. The title is missing too and becomes an empty string. Creating a
 * job returns the same record, wrapped in `job`.
 */
const researchJob = {
  id: 'j',
  query: '茶',
  status: 'queued',
  phase: 'queued',
  attempt: 1,
  isPinned: false,
  settlementStatus: 'reserved',
  budget: { frozenCredits: 1 },
  reportAvailable: false,
  updatedAt: at,
};

/**
 * Used in both lists of comments and for an updated comment. Creating a comment returns just a
 * status, so it does not use this record.
 */
const comment = {
  id: 'c',
  body: '好',
  status: 'visible',
  author: { id: 'u', displayName: '林间' },
  createdAt: at,
  likeCount: 0,
  likedByMe: false,
  replyCount: 0,
};

/**
 * The category is an empty string, which has to be accepted as a value and not treated like a
 * missing field.
 */
const thread = { id: 't', category: '', source: 'system', lastMessageAt: at, unreadCount: 0 };
const conversation = {
  ref: 'c',
  kind: 'platform',
  title: '客服',
  unreadCount: 0,
  pinned: false,
  muted: false,
  archived: false,
  blockedByMe: false,
  canReply: true,
  lastActivityAt: at,
};
/**
 * Has neither text nor attachments and must still be kept. If the parser dropped it, lists such as
 * that of `listMessagingMessages` would come out shorter than they went in, and the comparison
 * would fail.
 */
const message = {
  id: 'm',
  conversationRef: 'c',
  direction: 'peer',
  state: 'visible',
  content: { text: '' },
  attachments: [],
  createdAt: at,
};
/**
 * Still pending and not yet downloadable. The same record answers both the request for an upload
 * and its completion, so completing an upload does not guarantee that the file is available.
 */
const attachment = {
  id: 'f',
  kind: 'file',
  filename: 'a.pdf',
  contentType: 'application/pdf',
  sizeBytes: 1,
  availability: 'pending',
  downloadable: false,
};
const profile = {
  profileRef: 'p',
  uniqueId: 'linjian',
  displayNickname: '林间',
  avatar: {},
  acceptsMessages: true,
};
/**
 * Belongs to a user who has not chosen an ID: `uniqueId` is missing and becomes null, as does the
 * `url` of the avatar. The empty nickname is valid as well. Reading returns the record directly,
 * updating returns it inside `profile`.
 */
const ownProfile = {
  profileRef: 'p',
  displayNickname: '',
  avatar: { seed: '' },
  acceptsMessages: false,
  publicProfileEnabled: false,
};
/**
 * Not just for transcriptions: translations and reply drafts use it too. While a request is queued
 * there is no result, so none of their parsers may require one.
 */
const transcription = { requestId: 'r', status: 'queued' };
/**
 * Contains no authorisation and no limit on credits. The test of `draftOf` below depends on their
 * absence, so adding either here would change what that test proves.
 */
const managedSettings = { mode: false, schedule: { mode: 'always' }, replyCooldownSeconds: 0 };

/**
 * The body must not be empty here. A single note could do without it, but the two lists drop a
 * note that has neither `body` nor `bodyPreview`, and their tests would then fail.
 */
const note = {
  id: 'n',
  body: '茶',
  contentVersion: 1,
  source: { title: '' },
  capabilities: { canResolveSource: false, canDelete: true, canAnnotate: true },
};
/**
 * The archive does not exist yet, so `artifactVersion` is left out. It is optional in the parser,
 * and the count of 0 is a valid number of notes.
 */
const exportJob = {
  exportId: 'e',
  status: 'NotesExportQueuedView',
  studyItemCount: 0,
  createdAt: at,
  canRedeem: false,
};
/**
 * `updatedAt` is missing and becomes null. The switches are set explicitly, but a parser that
 * ignored one would be noticed only where the value here differs from the default.
 */
const pushPreferences = { directMessages: true, platformMessages: false, dailyContentUpdates: false };

/**
 * The part that the list and the single page have in common. The list adds `slug`, the page adds
 * `contentMd` and `sourceRevisionId`. `translator` is missing and becomes null.
 */
const page = { title: '心经', summary: '', language: 'zh-Hans' };
const supported = { state: 'supported', maxScalars: 100 };
/**
 * Shared by the chapter, the publisher document and the scripture, which spread it into their
 * entries. The publisher document replaces `capture` afterwards, so its `capture` has to stay
 * below the spread. The lengths must fit the text: '茶' is one code point but three bytes in UTF-8,
 * and its block therefore runs from 0 to 1. If you change the text, change the block and all the
 * lengths with it.
 */
const ownerFields = {
  contentLocale: 'zh-Hans',
  projection: {
    schemaVersion: 'plain-text-v1',
    text: '茶',
    scalarLength: 1,
    utf8ByteLength: 3,
    blocks: [
      { blockIndex: 0, blockKind: 'prose', text: '茶', start: 0, end: 1, scalarLength: 1, utf8ByteLength: 3 },
    ],
  },
  capture: {
    state: 'saveable',
    descriptor: {
      schemaVersion: 'capture-descriptor-v1',
      captureRevision: 'r',
      captureProof: 'p',
      captureProofExpiresAt: at,
      projectionVersion: 'plain-text-v1',
      contentLocale: 'zh-Hans',
      modes: { selection: supported, wholeBlock: supported, wholeSource: supported },
    },
  },
};

/**
 * The type checks the operation IDs but not the responses, which are `unknown`, and it allows
 * entries to be missing. The main test closes that gap for operations that return data. An entry
 * is not always an object: captions are plain text. An empty object means that no field at all is
 * required.
 */
const SMALLEST: { [Id in OperationId]?: unknown } = {
  getMe: me,
  updateMyPreferences: me,
  exportMyAccountData: {},
  getCurrentAccountDeletionRequest: deletion,
  createAccountDeletionRequest: deletion,
  createAppleAccountDeletionRequest: deletion,
  createGoogleAccountDeletionRequest: deletion,
  cancelAccountDeletionRequest: deletion,
  getPublicAccountDeletionStatus: {
    requestId: 'd',
    status: 'pending',
    requestedAt: at,
    scheduledPurgeAt: at,
  },

  login: tokens,
  signInWithApple: tokens,
  signInWithGoogle: tokens,
  refreshToken: tokens,
  getRegisterUniqueIdAvailability: { available: true },
  register: { verificationEmailSent: true },
  verifyEmail: { verified: true },
  listMyAuthMethods: authMethods,
  listMyAuthIdentities: authMethods,
  linkMyAppleAuthIdentity: authMethods,
  linkMyGoogleAuthIdentity: authMethods,
  listMyWebSessions: { sessions: [{ sessionRef: 's', lastActiveAt: at }] },
  inspectWebQrLoginChallenge: { expiresAt: at, stepUpRequired: false },
  listMyApiKeys: {
    maxActiveKeys: 5,
    items: [{ id: 'k', name: '脚本', keyPrefix: 'qs_a', status: 'active', scopes: [] }],
  },
  createMyApiKey: { key: 'qs_abc' },

  getAuthCapabilities: {},
  getOwnerCapabilities: {},
  getProductVersion: {
    versionDate: '2026.03.01',
    gitCommit: '0',
    shortCommit: '0',
    releaseId: 'r',
    label: 'v',
  },
  getPublicRuntimeConfig: {},

  listConversations: { items: [aiConversation] },
  getConversation: aiConversation,
  createConversation: { id: 'c' },
  listMessages: {
    items: [
      { id: 'm', role: 'assistant', content: '' },
      { id: 'n', role: 'user', content: '茶' },
    ],
  },
  listModels: { freeDefault: { model: 'm' }, deepResearch: { enabled: false } },
  getAttachment: { id: 'f', filename: 'a.pdf', sizeBytes: 1, status: 'ready' },
  getPublicConversationShare: {},
  getPageChatSuggestions: { suggestions: ['这一集讲什么？'] },
  getPageChatOptions: {
    defaultPersonaSlug: 'p',
    personas: [{ persona: { slug: 'p', name: '助理' }, defaultModel: 'm' }],
  },
  listPageChatConversations: { conversations: [{ id: 'c' }] },
  listPageChatConversationMessages: { messages: [{ role: 'user', content: '茶', createdAt: at }] },
  listPersonas: {
    personas: [
      {
        slug: 'p',
        name: '助理',
        description: '',
        isPreset: true,
        enabled: true,
        retrievalCapabilities: { depth: 'none', externalTools: [] },
      },
    ],
  },
  distillPersonaDescription: { description: '' },
  suggestPersonaCopy: { suggestions: {} },
  listResearchJobs: { items: [researchJob] },
  getResearchJob: researchJob,
  getResearchReport: { title: '茶', markdown: '', sources: [] },
  createResearchJob: { job: researchJob },

  getEngagementStats: { items: [{ commentCount: 0 }] },
  listPublicComments: { items: [comment] },
  listCommentReplies: { items: [comment] },
  createComment: { status: 'pending' },
  updateComment: comment,
  reportComment: { accepted: true },
  blockPublicCommentAuthor: { blocked: true },

  getInboxSummary: { unreadThreads: 0 },
  listInboxThreads: { items: [thread] },
  getInboxThread: { thread },
  createInboxThread: { thread },
  listInboxMessages: {
    items: [{ id: 'm', sender: 'system', template: { key: 'welcome' }, attachments: [] }],
  },
  getInboxLimits: { windowHours: 24, threadCreateLimit: 3, openThreadLimit: 3 },

  listMessagingConversations: { items: [conversation] },
  getMessagingConversation: { conversation, messages: [message] },
  listMessagingMessages: { items: [message] },
  sendMessagingMessage: { message, conversation },
  createPeerMessagingConversation: { conversation },
  createMessagingSupportConversation: { conversation },
  getMessagingCapabilities: { realtimeEnabled: false, replyDraftEnabled: false },
  createMessagingAttachmentUploadIntent: {
    attachment,
    upload: { url: 'https://files.example/a', method: 'PUT', expiresAt: at, requiredHeaders: {} },
  },
  completeMessagingAttachmentUpload: { attachment },
  searchMessagingMessages: { items: [{ message, conversation }] },
  searchMessagingConversationMessages: { items: [{ message, contextCursor: 'x' }] },
  getMessagingMessageContext: { before: [], focus: message, after: [] },
  getMessagingPublicProfile: profile,
  getPublicMessagingProfileByUniqueId: profile,
  searchMessagingDirectoryExact: {},
  listMessagingContacts: { items: [{ conversationRef: 'c', profile }] },
  getMessagingLinkPreview: {},
  getMessagingAudioTranscriptionEstimate: {
    attachmentId: 'f',
    maximumCredits: 1,
    currentBalance: 0,
    cached: false,
    balanceCoversMaximum: false,
  },
  createMessagingAudioTranscription: transcription,
  getMessagingAudioTranscription: transcription,
  getLatestMessagingAudioTranscription: transcription,
  createMessagingMessageTranslation: transcription,
  getMessagingMessageTranslation: transcription,
  createMessagingReplyDraft: transcription,
  getMessagingReplyDraft: transcription,
  createMessagingForwardDraft: { draftText: '' },
  getMessagingSummary: { totalUnreadConversations: 0 },
  getMessagingSettings: { initialDmAccess: 'open' },
  updateMessagingSettings: { initialDmAccess: 'nobody' },
  getManagedDmSettings: managedSettings,
  updateManagedDmSettings: managedSettings,
  getOwnMessagingProfile: ownProfile,
  updateOwnMessagingProfile: { profile: ownProfile },
  getMessagingUniqueIdAvailability: { available: false },

  createNote: note,
  getNote: note,
  listNotes: { items: [note] },
  searchNotes: { items: [note] },
  deleteNote: { state: 'deleted', canUndo: false, deletedVersion: 2 },
  resolveNoteSource: { status: 'recalled' },
  listNotesExports: { jobs: [exportJob] },
  getNotesExport: exportJob,
  redeemNotesExport: { status: 'NotesExportActiveDownloadSessionView', downloadSessionId: 's' },
  createNotesAskAiDraft: { bundleId: 'b' },
  cancelNotesAskAiConfirmation: { status: 'cancelled' },
  getNotesContextBundle: {
    bundleId: 'b',
    bundleVersion: 1,
    status: 'draft',
    requiresReview: false,
    conversationId: 'c',
    itemCount: 1,
    characterCount: 1,
    redactedItemCount: 0,
    items: [{}],
  },

  getPushPreferences: pushPreferences,
  updatePushPreferences: pushPreferences,
  registerPushDevice: {},

  listPublicVideos: {
    page: 1,
    pageSize: 20,
    totalPages: 1,
    totalItems: 1,
    items: [
      {
        id: 1,
        title: '晨雾',
        access: 'free',
        watchSources: [],
        links: {},
        playlist: { id: 0, nameZh: '其他', color: '#6a9bcc', isSerial: false },
        episodeNumber: 0,
        publishedAt: at,
      },
    ],
    playlists: [{ id: 0, nameZh: '其他', nameEn: '', isSerial: false, color: '#6a9bcc', itemCount: 1 }],
  },
  createNativePlaybackGrant: {
    grantId: 'g',
    videoId: 'v',
    playback: { url: 'https://files.example/v' },
    captionLanguages: [],
    expiresAt: at,
    renewAfter: at,
  },
  getPublicVideoCaptions: 'WEBVTT',
  getPremiumVideoCaptions: 'WEBVTT',
  upsertVideoProgress: { videoId: 1, positionSec: 0, durationSec: 0, completed: false, updatedAt: at },
  getVideoProgressBatch: { items: [] },

  getCreditBalance: { balance: 0, freeBalance: 0, subscriptionBalance: 0, rewardBalance: 0 },
  listCreditTransactions: { items: [{ id: 't', type: 'grant', amount: 1, createdAt: at }] },
  getReferralSummary: {
    referralCode: 'R',
    registeredCount: 0,
    verifiedCount: 0,
    paidCount: 0,
    earnedCredits: 0,
  },
  redeemCreditRewardToken: { credits: 1 },

  listPublicEbooks: { items: [{ slug: 'b', title: '茶' }] },
  getPublicEbookToc: { title: '茶', chapterCount: 1, chapters: [{ n: 1, heading: '' }] },
  getEbookReadingChapter: {
    n: 1,
    content: '茶',
    variantKey: 'default',
    pageRef: { surface: 'ebook', pageId: 'b' },
    sourceRevision: { kind: 'ebook_release', id: 'r', generation: '1' },
    ...ownerFields,
  },
  getEbookPublisherDocument: {
    schema: 'quillspire.ebook-publisher-document/1',
    editionSlug: 'b',
    variantKey: 'default',
    title: '茶',
    sourceRevision: { kind: 'publisher_release', id: 'r' },
    pageRef: { surface: 'ebook', pageId: 'b/1' },
    document: { kind: 'chapter', key: '1', authoredChapterNumber: 1, chapterKey: '1' },
    ...ownerFields,
    capture: { state: 'not_saveable', reason: 'policy_restricted' },
  },
  getVideoArchiveScript: {
    schema: 'quillspire.video-archive-script/1',
    projectionVersion: 'plain-text-v1',
    contentLocale: 'zh-Hans',
    title: '茶',
    publishedAt: at,
    scriptText: '茶',
    pageRef: { surface: 'archive', pageId: 'q7Rivr-Dusk' },
    capture: { state: 'not_saveable', reason: 'policy_restricted' },
  },
  listScripturePages: { items: [{ slug: 's', ...page }] },
  getScripturePage: { ...page, contentMd: '', sourceRevisionId: 'r' },
  getScriptureReaderDocument: {
    pageRef: { surface: 'scripture', pageId: 's' },
    sourceRevision: { kind: 'scripture_release', id: 'r', generation: '1' },
    ...ownerFields,
  },
  listWikiPages: { items: [{ id: 'w', slug: 'w', title: '茶', summary: '', pageType: 'concept' }] },
  getWikiPage: {
    page: { id: 'w', title: '茶', summary: '', pageType: 'concept', updatedAt: at },
    references: [{ id: 'r', targetTitle: '水' }],
    related: [{ id: 'v', slug: 'v', title: '水' }],
  },
  getWikiPageGraph: {
    nodes: [{ id: 'w', slug: 'w', title: '茶' }],
    edges: [{ id: 'e', sourcePageId: 'w', targetPageId: 'w' }],
  },
  getPublicWikiSummary: { totalFreePages: 0, byType: { concept: 0, entity: 0, synthesis: 0 } },
  getZenMusicPlaylist: { trackCount: 0 },
  getZenMusicPlaylistStatus: {},
};

/**
 * Stands in for the function that calls the server. It ignores its arguments and resolves to the
 * given data, together with a response whose headers mark it as private and not to be stored. The
 * cast is needed because this is just a part of what `Invoke` promises.
 */
const invokeReturning = (data: unknown): Invoke =>
  (async () => ({
    data,
    response: new Response(null, {
      headers: { 'cache-control': 'private, no-store', vary: 'Authorization' },
    }),
  })) as unknown as Invoke;

/** Operations whose responses are checked by code of their own. */
const OWN_PARSERS: { [Id in OperationId]?: (response: unknown) => unknown } = {
  getPublicRuntimeConfig: (response) => sanitizeRuntimeOverlay(response),
  // The ID is the same as `pageRef.pageId` in the entry of `SMALLEST`. Change them together, so
  // that the document that is loaded is also the one that was asked for.
  getVideoArchiveScript: (response) => createArchiveScriptPort(invokeReturning(response)).load('q7Rivr-Dusk'),
  // The arguments repeat `editionSlug`, the key of the document and `variantKey` from the entry,
  // and have to be kept in step with them.
  getEbookPublisherDocument: (response) =>
    createEbookPublisherDocumentPort(invokeReturning(response)).load('b', '1', 'default'),
};

/**
 * Derived from the registry, so a new operation whose response has data gets a test without being
 * listed here. The cast is needed because `Object.keys` returns plain strings.
 */
const operationsWithResponse = (Object.keys(OPERATION_DEFINITIONS) as OperationId[]).filter(hasResponseData);

test.each(operationsWithResponse)('the smallest response to %s is valid and loses no field', async (id) => {
  // Without this check, a forgotten entry would reach the parser as undefined and fail with a
  // message that does not say what to do.
  if (!(id in SMALLEST)) throw new Error(`Add the smallest response to ${id} to SMALLEST, in this file`);
  const response = SMALLEST[id];
  // `await` covers both kinds of parser: the two ports return promises, while `parseResponseData`
  // and `sanitizeRuntimeOverlay` can return their result directly.
  const parsed = await (OWN_PARSERS[id] ?? ((value) => parseResponseData(id, value)))(response);
  // The result may contain more than the response, such as defaults for missing fields, but
  // whatever was sent has to be there unchanged. Lists have to match in length, so a dropped item
  // is noticed too. Both sides are wrapped in an object because `toMatchObject` does not accept
  // plain strings such as 'WEBVTT'.
  expect({ parsed }).toMatchObject({ parsed: response });
});

test('automatic replies are authorised only if the server says so', () => {
  // Parsed first, so that `draftOf` receives the settings with the parser's defaults and not the
  // bare entry.
  const settings = parseResponseData(
    'getManagedDmSettings',
    SMALLEST.getManagedDmSettings,
  ) as ManagedDmSettings;
  // A missing limit leaves `creditCap` empty. It does not become '0' or an invented amount.
  expect(draftOf(settings)).toMatchObject({ isAuthorised: false, creditCap: '' });
});

test('excerpts can be saved from a document without optional fields', () => {
  const document = SMALLEST.getScriptureReaderDocument;
  // The adapter gets the entry as it is, without `parseResponseData`. The arguments 's' and
  // 'zh-Hans' match its `pageId` and `contentLocale`. 'saveable' comes from the `capture` in
  // `ownerFields`, so this test also depends on that shared piece.
  expect(adaptScriptureReaderDocument(document, 's', 'zh-Hans', '茶')).toMatchObject({
    kind: 'verified',
    captureState: 'saveable',
  });
});
