import { BILIBILI_WEB_HOST, PUBLIC_FILES_HOST, YOUTUBE_SHORT_HOST } from '@/core/contract/origins';
import { externalLinkError, parseUrl } from './url';
import { BILIBILI_VIDEO_ID, YOUTUBE_VIDEO_ID } from './videoId';

export const EXTERNAL_LINK_POLICY_VERSION = 'video-watch-v1';
export const EXTERNAL_LINK_MAX_URL_LENGTH = 256;

export const VIDEO_WATCH_EXTERNAL_LINK_POLICIES = {
  youtube: {
    field: 'VideoArchiveItem.watchSources[provider=youtube].watchUrl',
    scheme: 'https',
    asciiHost: YOUTUBE_SHORT_HOST,
    pathGrammar: '/{videoId}',
    siblingIdPattern: YOUTUBE_VIDEO_ID.source,
  },
  bilibili: {
    field: 'VideoArchiveItem.watchSources[provider=bilibili].watchUrl',
    scheme: 'https',
    asciiHost: BILIBILI_WEB_HOST,
    pathGrammar: '/video/{videoId}',
    siblingIdPattern: BILIBILI_VIDEO_ID.source,
  },
  dispatch: 'system-browser-on-user-action',
  redirectModel: 'validate-initial-url-only;delegate-redirects-to-system-browser',
  requestCredentials: 'omit-app-authorization-api-key-cookie-and-client-headers',
  referrerPolicy: 'system-browser-default',
  query: 'forbidden',
  fragment: 'forbidden',
  userinfo: 'forbidden',
  port: 'default-only',
  canonicalization: 'reject-non-canonical;no-repair-no-fallback',
  maxUrlLength: EXTERNAL_LINK_MAX_URL_LENGTH,
} as const;

export const VIDEO_ARCHIVE_SCRIPT_TRANSFER_POLICY = {
  version: 'video-archive-script-v1',
  method: 'GET',
  scheme: 'https',
  asciiHost: PUBLIC_FILES_HOST,
  pathGrammar: '/tasks/{youtubeVideoId}/script.txt',
  siblingIdPattern: YOUTUBE_VIDEO_ID.source,
  status: 200,
  contentType: 'text/plain; charset=utf-8',
  contentEncoding: 'identity-or-absent-or-platform-decoded-gzip-or-br',
  maxEncodedAndDecodedBytes: 524_288,
  contentLength: 'optional;when-present-decimal-and-at-most-524288;identity-must-match-decoded-body',
  utf8: 'strict;optional-bom-stripped',
  redirects: 'reject-all',
  credentials: 'omit',
  requestHeaders: { Accept: 'text/plain' },
  cache: 'memory-only-for-current-screen-lifetime;no-etag-revalidation',
  integrity: 'not-provided',
  bodyTreatment: 'plain-text-only;never-html-or-markdown-execution',
  errorBehavior: 'script-unavailable;no-session-refresh',
} as const;

/** The page of a video on another site, as listed in the archive. */
export interface WatchSource {
  provider: string;
  videoId: string;
  watchUrl: string;
}

export type WatchLinkBlockReason =
  | 'url-too-long'
  | 'invalid-url'
  | 'https-required'
  | 'userinfo-forbidden'
  | 'port-forbidden'
  | 'fragment-forbidden'
  | 'query-forbidden'
  | 'non-canonical-url'
  | 'identity-mismatch'
  | 'origin-rejected';

export type WatchLinkDecision = { policyVersion: typeof EXTERNAL_LINK_POLICY_VERSION } & (
  | { kind: 'allow'; url: string }
  | { kind: 'block'; reason: WatchLinkBlockReason }
);

function blockReason({ provider, videoId, watchUrl }: WatchSource): WatchLinkBlockReason | null {
  if (watchUrl.length > EXTERNAL_LINK_MAX_URL_LENGTH) return 'url-too-long';
  const url = parseUrl(watchUrl);
  if (!url) return 'invalid-url';
  const fault = externalLinkError(url);
  if (fault) return fault;
  if (url.search) return 'query-forbidden';
  if (url.href !== watchUrl) return 'non-canonical-url';

  const [idPattern, host, path] =
    provider === 'youtube'
      ? [YOUTUBE_VIDEO_ID, YOUTUBE_SHORT_HOST, `/${videoId}`]
      : [BILIBILI_VIDEO_ID, BILIBILI_WEB_HOST, `/video/${videoId}`];
  if (!idPattern.test(videoId)) return 'identity-mismatch';
  if (url.host !== host) return 'origin-rejected';
  return url.pathname === path ? null : 'identity-mismatch';
}

/** Whether a link to a video may be opened in the system's browser. */
export function validateVideoWatchExternalLink(source: WatchSource): WatchLinkDecision {
  const reason = blockReason(source);
  const policyVersion = EXTERNAL_LINK_POLICY_VERSION;
  return reason
    ? { kind: 'block', reason, policyVersion }
    : { kind: 'allow', url: source.watchUrl, policyVersion };
}

/** Returns null unless the text is exactly the URL of this video's script on the public file host. */
export function parseVideoArchiveScriptUrl(
  text: string,
  youtubeVideoId: string,
): { url: string; youtubeVideoId: string } | null {
  const url = parseUrl(text);
  const isScript =
    YOUTUBE_VIDEO_ID.test(youtubeVideoId) &&
    url?.origin === `https://${PUBLIC_FILES_HOST}` &&
    url.pathname === `/tasks/${youtubeVideoId}/script.txt` &&
    !(url.username || url.password || url.search || url.hash) &&
    url.href === text;
  return isScript ? { url: text, youtubeVideoId } : null;
}
