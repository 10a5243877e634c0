import { createUserSlot } from '@/core/session/userSlot';

// The email that was typed last, so that sign-in, registration and password forms can fill it in. It is never stored on
// the device, and does not expire, because a verification email can take long.

const slot = createUserSlot<string>({ timeToLiveMs: Number.POSITIVE_INFINITY });

export function rememberEmail(email: string): void {
  const address = email.trim();
  if (address) slot.set(address);
  else slot.clear();
}

export const getRememberedEmail = slot.peek;
