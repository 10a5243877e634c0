import { services } from '@/core/services';
import { principalOf } from '@/core/session/principal';
import { DEVICE_KEYS } from '@/core/storage/keys';
import { createDrafts } from '@/core/unsent';

/** What a person tells every assistant, until it is saved. There is one, under this name. */
export const INSTRUCTIONS = 'instructions';
export const instructionDrafts = createDrafts({
  key: DEVICE_KEYS.instructionDrafts,
  texts: ['text'],
  person: () => principalOf(services().session),
});
export const { useDraft } = instructionDrafts;
