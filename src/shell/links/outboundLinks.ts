import { YOUTUBE_SHORT_HOST, YOUTUBE_WEB_HOST } from '@/core/contract/origins';
import { externalLinkError, parseUrl } from '@/core/contract/url';
import { YOUTUBE_VIDEO_ID } from '@/core/contract/videoId';
import {
  EXTERNAL_LINK_MAX_URL_LENGTH,
  validateVideoWatchExternalLink,
  type WatchSource,
} from '@/core/contract/videoLinks';

// Links in records and texts of the server. These functions decide which of them may open outside of the app.

export type LinkBlockReason =
  | 'url-too-long'
  | 'invalid-url'
  | NonNullable<ReturnType<typeof externalLinkError>>
  | 'origin-not-allowlisted'
  | 'path-not-allowlisted'
  | 'query-not-allowlisted'
  | 'non-canonical-url'
  | 'identity-mismatch';

export type LinkDecision = { kind: 'allow'; url: string } | { kind: 'block'; reason: LinkBlockReason };

const allow = (url: string): LinkDecision => ({ kind: 'allow', url });
const block = (reason: LinkBlockReason): LinkDecision => ({ kind: 'block', reason });

export interface ExternalLinkPolicy {
  rules: readonly { origin: string; exactPath: string; allowedQueryKeys: readonly string[] }[];
}

/** By default, no link in a text may open outside of the app. */
export const PRODUCTION_EXTERNAL_LINK_POLICY: ExternalLinkPolicy = { rules: [] };

export function authorizeExternalLink(
  text: string,
  { rules }: ExternalLinkPolicy = PRODUCTION_EXTERNAL_LINK_POLICY,
): LinkDecision {
  const url = parseUrl(text);
  if (!url) return block('invalid-url');
  const fault = externalLinkError(url);
  if (fault) return block(fault);
  const ofOrigin = rules.filter(({ origin }) => origin === url.origin);
  if (ofOrigin.length === 0) return block('origin-not-allowlisted');
  const ofPath = ofOrigin.filter(({ exactPath }) => exactPath === url.pathname);
  if (ofPath.length === 0) return block('path-not-allowlisted');
  const keys = [...url.searchParams.keys()];
  const isAllowed = ofPath.some(({ allowedQueryKeys }) =>
    keys.every((key) => allowedQueryKeys.includes(key)),
  );
  return isAllowed ? allow(url.href) : block('query-not-allowlisted');
}

/** Opens the link if the policy allows it, and returns the decision. */
export async function openAuthorizedExternalLink(
  url: string,
  opener: (url: string) => unknown,
  policy?: ExternalLinkPolicy,
): Promise<LinkDecision> {
  const decision = authorizeExternalLink(url, policy);
  if (decision.kind === 'allow') await opener(decision.url);
  return decision;
}

/** For the page of a video on another platform. */
export function authorizeVideoWatchSource(source: WatchSource): LinkDecision {
  const decision = validateVideoWatchExternalLink(source);
  if (decision.kind === 'allow') return allow(decision.url);
  if (decision.reason === 'query-forbidden') return block('query-not-allowlisted');
  if (decision.reason === 'origin-rejected') return block('origin-not-allowlisted');
  return block(decision.reason);
}

const PLAYLIST_ID = /^[A-Za-z0-9_-]{10,64}$/;

/** For the video of a meditation track. The link may also contain its playlist. */
export function authorizeZenYoutubeSource({
  url: text,
  videoId,
}: {
  url: string;
  videoId: string;
}): LinkDecision {
  if (text.length > EXTERNAL_LINK_MAX_URL_LENGTH) return block('url-too-long');
  if (!YOUTUBE_VIDEO_ID.test(videoId)) return block('identity-mismatch');
  const url = parseUrl(text);
  if (!url) return block('invalid-url');
  const fault = externalLinkError(url);
  if (fault) return block(fault);
  const allowExactly = (canonical: string) => (text === canonical ? allow(text) : block('non-canonical-url'));

  if (url.host === YOUTUBE_SHORT_HOST) {
    if (url.search) return block('query-not-allowlisted');
    if (url.pathname !== `/${videoId}`) return block('identity-mismatch');
    return allowExactly(`https://${YOUTUBE_SHORT_HOST}/${videoId}`);
  }
  if (url.host !== YOUTUBE_WEB_HOST) return block('origin-not-allowlisted');
  if (url.pathname !== '/watch') return block('path-not-allowlisted');

  const { searchParams } = url;
  const [list, ...moreLists] = searchParams.getAll('list');
  const isKnown = [...searchParams.keys()].every((key) => key === 'v' || key === 'list');
  if (!isKnown || searchParams.getAll('v').length !== 1 || moreLists.length > 0) {
    return block('query-not-allowlisted');
  }
  if (searchParams.get('v') !== videoId) return block('identity-mismatch');
  if (list !== undefined && !PLAYLIST_ID.test(list)) return block('query-not-allowlisted');
  const watchUrl = `https://${YOUTUBE_WEB_HOST}/watch?v=${videoId}`;
  return allowExactly(list === undefined ? watchUrl : `${watchUrl}&list=${list}`);
}
