import { services } from '@/core/services';
import { principalOf } from '@/core/session/principal';
import { DEVICE_KEYS } from '@/core/storage/keys';
import { createDrafts } from '@/core/unsent';

/** The address, and among the drafts the one, of an assistant that is still to be made. */
export const NEW_PERSONA = 'new';

/** What people write of their assistants, by slug. */
export const personaDrafts = createDrafts({
  key: DEVICE_KEYS.personaDrafts,
  texts: ['name', 'description', 'systemPrompt'],
  person: () => principalOf(services().session),
});
export const { useDraft } = personaDrafts;

export interface PersonaTexts {
  name: string;
  description: string;
  systemPrompt: string;
}

export const trimmed = ({ name, description, systemPrompt }: PersonaTexts): PersonaTexts => ({
  name: name.trim(),
  description: description.trim(),
  systemPrompt: systemPrompt.trim(),
});
