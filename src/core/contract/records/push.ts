import { flag, or, orNull, type Read, record, text, typed } from '../read';
import type { DomainOperations } from '../serverOperations';

const preferences = record({
  directMessages: or(flag, true),
  platformMessages: or(flag, true),
  dailyContentUpdates: or(flag, true),
  updatedAt: orNull(text),
});
export type PushPreferences = Read<typeof preferences>;

export const pushOperations = {
  getPushPreferences: { answer: preferences },
  updatePushPreferences: {
    body: typed<Partial<Omit<PushPreferences, 'updatedAt'>>>(),
    answer: preferences,
  },
  unregisterPushDevice: {},
} satisfies DomainOperations;
