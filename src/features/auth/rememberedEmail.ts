import { createUserSlot } from '@/core/session/userSlot';

// The address of whoever is on their way in, so that nobody types it twice, on whichever form they go on and however long
// a letter takes. Never stored.

const slot = createUserSlot<string>({ timeToLiveMs: Number.POSITIVE_INFINITY });

export function rememberEmail(email: string): void {
  const address = email.trim();
  if (address) slot.set(address);
  else slot.clear();
}

export const getRememberedEmail = slot.peek;
