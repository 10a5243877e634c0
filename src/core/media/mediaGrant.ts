/** How often a refused stream of a members video is opened again. */
export const MAX_MEDIA_403_RETRIES = 2;

/** Players report a refusal now as a status, now only in words. */
export function isMediaForbidden(error: unknown): boolean {
  if (typeof error !== 'object' || error === null) return false;
  const { status, message } = error as { status?: unknown; message?: unknown };
  return status === 403 || (typeof message === 'string' && /\b403\b|forbidden/i.test(message));
}

/** Milliseconds until a grant is due for renewal, at least a second; null when it has ended or has no readable times. */
export function grantRenewDelay(renewAfter: string, expiresAt: string, now = Date.now()): number | null {
  const renewsAt = Date.parse(renewAfter);
  if (Number.isNaN(renewsAt) || !(now < Date.parse(expiresAt))) return null;
  return Math.max(1000, renewsAt - now);
}
