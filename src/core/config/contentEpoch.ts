/** The catalogue and the archive show nothing that is older. */
export const MOBILE_CONTENT_EPOCH = '2026-01-01T00:00:00+09:00';
export const MOBILE_CONTENT_EPOCH_MS = Date.parse(MOBILE_CONTENT_EPOCH);

/** False for a missing date and for one that does not parse. */
export const isBeforeContentEpoch = (timestamp?: string | null): boolean =>
  Boolean(timestamp) && Date.parse(timestamp as string) < MOBILE_CONTENT_EPOCH_MS;
