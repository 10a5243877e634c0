export const CLIENT_HINT_HEADERS = {
  platform: 'X-Client-Platform',
  version: 'X-Client-Version',
  id: 'X-Client-Id',
} as const;
export const CLIENT_PLATFORMS = ['web', 'native'] as const;

export const CLIENT_ID_PATTERN = '^[A-Za-z0-9._:-]{1,64}$';
export const CLIENT_ID_MAX_LENGTH = 64;
export const CLIENT_VERSION_PATTERN =
  '^(0|[1-9]\\d*)\\.(0|[1-9]\\d*)\\.(0|[1-9]\\d*)(?:-[0-9A-Za-z.-]+)?(?:\\+[0-9A-Za-z.-]+)?$';
export const CLIENT_VERSION_MAX_LENGTH = 32;

/** Paths that still work for a client that has to be upgraded, without their version segment. */
export const CLIENT_UPGRADE_EXEMPT_PATH_PREFIXES = [
  '/health',
  '/api/public/version',
  '/api/public/catalog',
  '/api/config/public',
  '/api/auth/refresh',
  '/api/auth/logout',
] as const;
