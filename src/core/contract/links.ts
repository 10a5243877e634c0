import { APP_WEB_ORIGIN, ROOT_WEB_ORIGIN } from '@/core/contract/origins';

export const WEB_QR_LOGIN_CANONICAL_ORIGIN = APP_WEB_ORIGIN;
export const WEB_QR_LOGIN_CANONICAL_PATH_PREFIX = '/auth/qr/';
export const WEB_QR_LOGIN_TTL_SECONDS_MIN = 60;
export const WEB_QR_LOGIN_TTL_SECONDS_MAX = 120;

export const PROFILE_QR_CANONICAL_ORIGIN = ROOT_WEB_ORIGIN;
export const PROFILE_QR_CANONICAL_PATH_PREFIX = '/u/';

export const NATIVE_LINK_ORIGIN = APP_WEB_ORIGIN;

interface NativeLinkRoute {
  /** A URI template (RFC 6570). */
  pathPattern: string;
  paramNames: readonly string[];
  /**
   * What the link opens when the app is not installed: a web page with the same content, or one that only leads to the
   * app.
   */
  webFallback: 'web' | 'link-dispatch';
}

/** Documentation only: no code uses these patterns. */
export const NATIVE_LINK_ROUTES = {
  'verify-email': {
    pathPattern: '/verify-email{?token,email}',
    paramNames: ['token', 'email'],
    webFallback: 'web',
  },
  'reset-password': { pathPattern: '/reset-password{?token}', paramNames: ['token'], webFallback: 'web' },
  referral: { pathPattern: '/register{?ref}', paramNames: ['ref'], webFallback: 'web' },
  'conversation-share': { pathPattern: '/s/chat/{shareId}', paramNames: ['shareId'], webFallback: 'web' },
  'messaging-profile': {
    pathPattern: '/link/messaging-profile/{uniqueId}',
    paramNames: ['uniqueId'],
    webFallback: 'link-dispatch',
  },
  'content-wiki': {
    pathPattern: '/link/content-wiki/{slug}',
    paramNames: ['slug'],
    webFallback: 'link-dispatch',
  },
  'content-scripture': {
    pathPattern: '/link/content-scripture/{pageId}',
    paramNames: ['pageId'],
    webFallback: 'link-dispatch',
  },
  'content-ebook': {
    pathPattern: '/link/content-ebook/{slug}{/chapter}',
    paramNames: ['slug', 'chapter'],
    webFallback: 'link-dispatch',
  },
  'content-video': {
    pathPattern: '/link/content-video/{videoId}',
    paramNames: ['videoId'],
    webFallback: 'link-dispatch',
  },
  'content-zen': {
    pathPattern: '/link/content-zen{/trackId}',
    paramNames: ['trackId'],
    webFallback: 'link-dispatch',
  },
  push: {
    pathPattern: '/link/push/{notificationId}',
    paramNames: ['notificationId'],
    webFallback: 'link-dispatch',
  },
  'web-qr-login': {
    pathPattern: '/auth/qr/{transactionId}',
    paramNames: ['transactionId'],
    webFallback: 'web',
  },
  home: { pathPattern: '/link/home', paramNames: [], webFallback: 'link-dispatch' },
  polls: { pathPattern: '/link/polls/{pollId}', paramNames: ['pollId'], webFallback: 'link-dispatch' },
} as const satisfies Record<string, NativeLinkRoute>;

export const NATIVE_LINK_ROUTE_KEYS = Object.keys(
  NATIVE_LINK_ROUTES,
) as readonly (keyof typeof NATIVE_LINK_ROUTES)[];

/**
 * The operating system opens links with these paths in the app. Documentation only: `app.config.ts` has the list for
 * Android.
 */
export const NATIVE_LINK_AASA_PATHS = [
  '/verify-email',
  '/reset-password',
  '/register',
  '/s/chat/*',
  '/link/*',
  '/auth/qr/*',
] as const;

/** The preview image of shared web pages. */
export const QUILLSPIRE_SOCIAL_IMAGE_URL = `${ROOT_WEB_ORIGIN}/img/og.081e5170f9.png`;
