export const PUBLIC_CATALOG_SCHEMA = 'quillspire.catalog/1';
export const PUBLIC_EBOOK_CATALOG_SCHEMA = 'quillspire.ebook-catalog/1';
export const EBOOK_PUBLISHER_DOCUMENT_SCHEMA = 'quillspire.ebook-publisher-document/1';

export const NATIVE_PLAYBACK_CAPTION_LANGUAGES = ['zh-Hans', 'en'] as const;
/** How long a members-only video can be streamed before its playback grant has to be renewed. */
export const NATIVE_PLAYBACK_GRANT_TTL_SECONDS = {
  min: 300,
  max: 3600,
  current: 600,
  renewLeadSeconds: 120,
} as const;
export const VIDEO_PROGRESS_BATCH_MAX = 100;
