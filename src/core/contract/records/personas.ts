// The characters that the AI assistant can have.

import { flag, listOf, name, number, or, orNull, type Parsed, record, text, typed } from '../parsers';
import { textByLocale } from './assistant';
import type { DomainOperations } from './operationRecords';

const persona = record({
  slug: text,
  name,
  description: or(text, ''),
  /** True for the product's own personas, and false for those that the user has created. */
  isPreset: or(flag, true),
  /** Whether users can talk to the persona. */
  enabled: or(flag, true),
  sortOrder: or(number, 0),
  /** The texts on which the persona bases its replies: "scripture", "owned_book" or another kind. */
  corpus: orNull(record({ name: or(name, ''), sourceKind: or(text, '') })),
  retrievalCapabilities: or(record({ depth: or(text, 'none'), externalTools: or(listOf(text), []) }), {
    depth: 'none',
    externalTools: [],
  }),
});
export type Persona = Parsed<typeof persona>;

/** What the user enters for a persona. The server never returns `systemPrompt`. */
interface PersonaDraft {
  name: string;
  description: string;
  systemPrompt: string;
}

const copySuggestion = record({
  description: orNull(text),
  /** The placeholders of the text field in a conversation with the persona. */
  inputPlaceholders: or(textByLocale, {}),
});
export type PersonaCopySuggestion = Parsed<typeof copySuggestion>;

export const personaOperations = {
  listPersonas: { response: record({ personas: listOf(persona), defaultPersonaSlug: orNull(text) }) },
  createPersona: { body: typed<PersonaDraft & { delegationSafe: boolean }>() },
  updatePersona: { body: typed<Omit<PersonaDraft, 'systemPrompt'> & { systemPrompt?: string }>() },
  distillPersonaDescription: {
    body: typed<{ instructions: string; name?: string }>(),
    response: record({ description: text }),
  },
  suggestPersonaCopy: {
    body: typed<{
      fields: ('description' | 'inputPlaceholders')[];
      locale: string;
      draft: Partial<PersonaDraft>;
      personaSlug?: string;
    }>(),
    response: record({ suggestions: copySuggestion }),
  },
} satisfies DomainOperations;
