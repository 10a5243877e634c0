import { createPersonSlot } from '@/core/session/personSlot';

// The address that waits for its verification letter to be answered, so that nobody types it twice, however long the
// letter takes. Never stored.

const slot = createPersonSlot<string>({ timeToLiveMs: Number.POSITIVE_INFINITY });

export function rememberVerificationEmail(email: string): void {
  const address = email.trim();
  if (address) slot.park(address);
  else slot.clear();
}

export const peekVerificationEmail = slot.peek;
