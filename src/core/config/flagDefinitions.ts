import type { OperationId } from '@/core/contract/registry';

export interface FlagDefinition {
  /** The state of development. Outside the fixture profile, only "available" features can be switched on. */
  status: 'available' | 'partial' | 'blocked' | 'contract_only' | 'decision_required';
  defaultEnabled: boolean;
  /** The requirements and server operations behind the flag. Documentation only: no code uses them. */
  matrixIds: readonly string[];
  operationIds: readonly OperationId[];
}

type Details = Partial<Pick<FlagDefinition, 'matrixIds' | 'operationIds'>>;

const flag =
  (status: FlagDefinition['status'], defaultEnabled: boolean) =>
  (details: Details = {}): FlagDefinition => ({
    status,
    defaultEnabled,
    matrixIds: [],
    operationIds: [],
    ...details,
  });

const on = flag('available', true);
const off = flag('available', false);
const partial = flag('partial', false);
const blocked = flag('blocked', false);
const contractOnly = flag('contract_only', false);

export const FLAG_REGISTRY_DOCUMENT_VERSION = 'v1.1';

export const FLAG_DEFINITIONS = {
  shell_information_architecture: on(),
  native_verified_links: off({ matrixIds: ['AUTH-01', 'AUTH-02', 'NATIVE-01'] }),
  native_google_auth: on(),
  web_qr_login: on(),
  password_enrollment: on(),
  web_session_management: on(),
  developer_api_keys_ui: off(),
  account_deletion: on(),
  persona_text_authoring: off(),
  persona_knowledge_upload: blocked(),
  persona_publication_safety: partial(),
  conversation_missing_recovery: off(),
  conversation_digest: off(),
  conversation_public_share: partial(),
  wallet_referral_ui: on(),
  reward_token_redemption: off(),
  wiki_public_summary: off(),
  ebook_direct_reading: on(),
  ebook_discovery: contractOnly({ matrixIds: ['LIB-03'], operationIds: ['listPublicEbooks'] }),
  ebook_cross_device_progress: blocked(),
  premium_native_playback: on({
    matrixIds: ['LIB-05'],
    operationIds: ['createNativePlaybackGrant', 'getPremiumVideoCaptions'],
  }),
  zen_foreground_player: on(),
  public_comment_read: on(),
  public_comment_write: on({
    matrixIds: ['ENG-01'],
    operationIds: [
      'recordContentEngagementEvents',
      'createComment',
      'updateComment',
      'deleteComment',
      'likeComment',
      'unlikeComment',
      'reportComment',
    ],
  }),
  engagement_store_safety: on({
    matrixIds: ['ENG-01'],
    operationIds: ['reportComment', 'blockPublicCommentAuthor', 'unblockPublicCommentAuthor'],
  }),
  notes_favorites: on(),
  notes_page_capture_descriptor: partial(),
  messaging_profile_edit: on(),
  messaging_public_profile: partial(),
  messaging_profile_qr: on({
    matrixIds: ['MSG-01', 'MSG-02'],
    operationIds: [
      'getOwnMessagingProfile',
      'getPublicMessagingProfileByUniqueId',
      'listMessagingConversations',
      'createPeerMessagingConversation',
      'sendMessagingMessage',
    ],
  }),
  messaging_block_report: on(),
  messaging_store_safety: partial(),
  messaging_ai_drafts: off(),
  messaging_audio_transcription: on(),
  study_conversation_send: off({ matrixIds: ['NOTES-03'], operationIds: ['sendStudyConversationMessage'] }),
  push_notifications: on(),
  legal_public_artifacts: on(),
  video_matrix_feed: on(),
  video_progress_sync: contractOnly({
    matrixIds: ['LIB-04'],
    operationIds: ['upsertVideoProgress', 'getVideoProgressBatch'],
  }),
  account_data_export: off(),
  ai_features: off({
    matrixIds: [
      'MODEL-01',
      'PERS-01',
      'PERS-02',
      'CHAT-01',
      'CHAT-02',
      'CHAT-03',
      'CHAT-04',
      'RESEARCH-01',
      'ENG-02',
      'NOTES-03',
      'MSG-05',
    ],
  }),
} satisfies Record<string, FlagDefinition>;

export type FlagKey = keyof typeof FLAG_DEFINITIONS;

export const FLAG_KEYS = Object.keys(FLAG_DEFINITIONS) as FlagKey[];
export const FLAG_COUNT = FLAG_KEYS.length;
/** Flags that also need a capability, which the server grants to the user. */
export const SERVER_CAPABILITY_FLAGS: ReadonlySet<FlagKey> = new Set<FlagKey>(['public_comment_write']);
export const AI_FEATURES_FLAG: FlagKey = 'ai_features';
