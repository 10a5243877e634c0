/** The catalogue and the archive hide content that is older. */
export const MOBILE_CONTENT_EPOCH = '2026-01-01T00:00:00+09:00';
export const MOBILE_CONTENT_EPOCH_MS = Date.parse(MOBILE_CONTENT_EPOCH);

/** False when the date is missing or cannot be parsed. */
export const isBeforeContentEpoch = (timestamp?: string | null): boolean =>
  Boolean(timestamp) && Date.parse(timestamp as string) < MOBILE_CONTENT_EPOCH_MS;
