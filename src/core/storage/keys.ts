/**
 * Everything that the app remembers on the device. What is written there outlives this version of the app: a record of
 * another shape takes a new key.
 */
export const DEVICE_KEYS = {
  /** When the account of whoever was here is deleted. */
  accountEnd: 'quillspire.account.end.v1',
  autoSleepTimer: 'quillspire.sleepTimer.autoStop.v1',
  /** Comments and answers that are being written. */
  commentDrafts: 'quillspire.comments.drafts.v1',
  /** What is typed in the fields of short forms. */
  fieldDrafts: 'quillspire.fields.drafts.v1',
  feedPositions: 'quillspire.videos.playlistPositions.v2',
  /** The one position that older versions remembered. */
  formerFeedPosition: 'quillspire.videos.lastPosition.v1',
  /** Written at the first start, and gone with the app. */
  installed: 'quillspire.installed.v1',
  /** Messages to other readers that are being written. */
  messageDrafts: 'quillspire.messages.drafts.v1',
  /** The files that go with them. */
  messageFiles: 'quillspire.messages.files.v1',
  /** The conversation for which pictures are being chosen or taken. */
  messagePick: 'quillspire.messages.pick.v1',
  /** Notes that are being written. */
  noteDrafts: 'quillspire.notes.drafts.v1',
  /** Questions about pages that are being written. */
  pageQuestions: 'quillspire.pageChat.questions.v1',
  /** Notifications that somebody has tapped. */
  openedNotifications: 'quillspire.push.opened.v1',
  /** Assistants that are being written. */
  personaDrafts: 'quillspire.personas.drafts.v1',
  readerSettings: 'quillspire.reader.settings.v2',
  formerReaderSettings: 'quillspire.reader.settings.v1',
  /** What is being asked in conversations with the assistant. */
  questionDrafts: 'quillspire.questions.drafts.v1',
  /** What the server knows of this device for sending notifications. */
  pushRegistration: 'quillspire.push.registration.v1',
  /** The last good answer of single public operations; each adds its id. */
  publicRecords: 'quillspire.public-lkg.v1',
  queryCache: 'quillspire.query-cache.v1',
  /** By reader, text and chapter. */
  readingProgress: 'quillspire.reader.progress.v2',
  /** The question for deep research that is being written. */
  researchQuestion: 'quillspire.research.question.v1',
  /** What is being written to the support. */
  supportDrafts: 'quillspire.support.drafts.v1',
  /** What a person wrote or chose and the server has not confirmed; each kind adds its name. */
  unsent: 'quillspire.unsent.v1',
  watchProgress: 'quillspire.videos.progress.v1',
  zenPreferences: 'quillspire.zen.preferences.v1',
} as const;

type Key = (typeof DEVICE_KEYS)[keyof typeof DEVICE_KEYS];
/** One of the list, or one of many under it. */
export type DeviceKey = Key | `${Key}:${string}`;

/** What a person is writing goes with them. */
export const DRAFT_KEYS = [
  DEVICE_KEYS.commentDrafts,
  DEVICE_KEYS.fieldDrafts,
  DEVICE_KEYS.messageDrafts,
  DEVICE_KEYS.messageFiles,
  DEVICE_KEYS.messagePick,
  DEVICE_KEYS.noteDrafts,
  DEVICE_KEYS.pageQuestions,
  DEVICE_KEYS.personaDrafts,
  DEVICE_KEYS.questionDrafts,
  DEVICE_KEYS.researchQuestion,
  DEVICE_KEYS.supportDrafts,
  // Messages on their way, as an older version kept them.
  `${DEVICE_KEYS.unsent}:messages`,
] as const;
type Draft = (typeof DRAFT_KEYS)[number];
export type DraftKey = Draft | `${Draft}:${string}`;
