import { useState } from 'react';
import { createUserSlot } from '@/core/session/userSlot';

interface Registration {
  uniqueId: string;
  /** A typed referral code applies until another link brings another code. */
  referral: { linkCode: string; text: string };
}

// What the user has typed into the form and not sent, except for the password. The email is remembered together with that
// of the sign-in. None of these texts is stored on the device.

const slot = createUserSlot<Partial<Registration>>({ timeToLiveMs: Number.POSITIVE_INFINITY });

/** The content of a field. It is still there when the user leaves the form and returns. */
export function useKeptField<Name extends keyof Registration>(name: Name, initial: Registration[Name]) {
  const [value, setValue] = useState(() => slot.peek()?.[name] || initial);
  const change = (next: Registration[Name]) => {
    slot.set({ ...slot.peek(), [name]: next });
    setValue(next);
  };
  return [value, change] as const;
}

/** When the user returns to the form, this field has its initial content again. */
export const forgetField = (name: keyof Registration) => slot.set({ ...slot.peek(), [name]: undefined });

export const forgetRegistration = slot.clear;
