/**
 * Limits and vocabulary for access with API keys: prices, key format, request rates, scopes and
 * billing classes. Nothing is computed here. The floor rule is a text that describes the formula:
 * a call that costs 4 credits counts as 10, while one that costs 25 stays at 25. The default tier
 * has to be a key of the tier table, and the compiler does not check this here. At its full 60
 * requests a minute, a key of the standard tier reaches its 5000 a day after about 84 minutes.
 */
export const API_ACCESS = {
  minimumCreditsPerCall: 10,
  computeFloorRule: 'max(actual, minimumCreditsPerCall)',
  maxActiveKeysPerUser: 5,
  keyPrefix: 'qsk_',
  keyEnvs: ['live', 'test'],
  accountRateLimits: {
    read: { limit: 60, windowSeconds: 3600 },
    write: { limit: 3, windowSeconds: 86_400 },
  },
  defaultRateTier: 'standard',
  keyRateTiers: {
    standard: { requestsPerMinute: 60, requestsPerDay: 5000, concurrentStreams: 2 },
  },
} as const;

/**
 * Only account access is split into reading and writing, like the account rate limits above.
 * Content and compute have one scope each.
 */
export const API_KEY_SCOPES = ['account:read', 'account:write', 'content', 'compute'] as const;

/** How a server operation is billed. */
export const BILLING_CLASSES = [
  'account',
  'content',
  'compute',
  'first_party_only',
  'public_anonymous',
] as const;
