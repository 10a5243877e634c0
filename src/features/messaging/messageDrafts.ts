import { services } from '@/core/services';
import { principalOf } from '@/core/session/principal';
import { DEVICE_KEYS } from '@/core/storage/keys';
import { createDrafts } from '@/core/unsent';

/** What is typed in conversations, by their references, and to people who have none yet, by `firstMessageTo`. */
export const messageDrafts = createDrafts({
  key: DEVICE_KEYS.messageDrafts,
  texts: ['text'],
  person: () => principalOf(services().session),
});

export const firstMessageTo = (profileRef: string): string => `to ${profileRef}`;
