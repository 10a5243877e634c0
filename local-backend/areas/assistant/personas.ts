/*
 * Lists the personas an account can use, lets it create and edit its own, and proposes texts for
 * them. Own personas are stored as one list per account ID, while reading goes through
 * `personasOf`. Proposals are made without a model: `summarize` cuts the first sentence out of a
 * text, and `countSuggestion` limits how often an account may ask for copy.
 */
import { randomUUID } from 'node:crypto';
import {
  derivePersonaRetrievalCapabilities,
  isPersonaDescriptionValid,
  isPersonaInputPlaceholderValid,
  PERSONA_COPY_SUGGESTION_POLICY,
  truncatePersonaDescription,
} from '@/core/contract/personas';
import type { Persona } from '@/core/contract/records/personas';
import { defineArea, defineState } from '../../area';
import type { OperationRequest } from '../../operation';
import { HttpProblem, invalid, notFound } from '../../problems';
import { ownPersonas, PRESET_PERSONAS, personasOf, type StoredPersona } from './samplePersonas';

const MINUTE_MS = 60_000;
const DAY_MS = 24 * 60 * MINUTE_MS;
/** The model has no reply to a text that contains this. */
const FAILING_TEXT = '写不出';

/**
 * Null if there are no presets at all.
 */
const DEFAULT_SLUG = PRESET_PERSONAS[0]?.slug ?? null;

/**
 * Removes the system prompt and the hints by naming them; the rest goes to the client. A field
 * added to `StoredPersona` is therefore sent too unless it is named here.
 */
const toPersona = ({
  inputPlaceholders: _hints,
  systemPrompt: _prompt,
  ...persona
}: StoredPersona): Persona => persona;

/**
 * Anything but a string reads as empty, so missing and mistyped fields meet the same checks.
 */
const textOf = (value: unknown) => (typeof value === 'string' ? value.trim() : '');

function readTexts(body: { name?: unknown; description?: unknown }) {
  const [name, description] = [textOf(body.name), textOf(body.description)];
  if (!name) throw invalid({ name: 'is empty' });
  if (!isPersonaDescriptionValid(description)) throw invalid({ description: 'is empty or too long' });
  return { name, description };
}

/**
 * The times of each account's recent suggestions, in milliseconds, by account ID.
 */
const suggestions = defineState(() => new Map<string, number[]>());

function countSuggestion({ account, state, now }: Pick<OperationRequest, 'account' | 'state' | 'now'>) {
  const { userPerMinute, userPerRollingDay } = PERSONA_COPY_SUGGESTION_POLICY;
  // The day is a rolling window of 24 hours. A suggestion made 61 seconds ago still counts for the
  // day but no longer for the minute.
  const today = (suggestions(state).get(account.id) ?? []).filter((at) => at > now - DAY_MS);
  const thisMinute = today.filter((at) => at > now - MINUTE_MS);
  // Throws before the time is recorded, so refused attempts don't prolong the wait.
  if (thisMinute.length >= userPerMinute || today.length >= userPerRollingDay) {
    throw new HttpProblem(429, 'RATE_LIMITED', 'too many suggestions');
  }
  // Writes back the filtered list, which drops times older than a day and keeps it short.
  suggestions(state).set(account.id, [...today, now]);
}

/** The first sentence, shortened to the length of a description. */
function summarize(text: string): string {
  if (text.includes(FAILING_TEXT))
    throw new HttpProblem(502, 'UPSTREAM_ERROR', 'the model said nothing of use');
  // `耐心。简短。` gives `耐心`: the mark itself is lost. A text that starts with a mark gives an empty
  // string.
  return truncatePersonaDescription(text.split(/[。！？!?\n]/)[0] ?? '');
}

const HINTS: [locale: string, hint: (name: string) => string][] = [
  ['zh-Hans', (name) => `想和${name}聊点什么？`],
  ['zh-Hant', (name) => `想和${name}聊點什麼？`],
  ['en', (name) => `What would you like to ask ${name}?`],
  ['ja', (name) => `${name}に何を聞きますか？`],
];

export const personaArea = defineArea({
  state: ownPersonas,
  handlers: {
    listPersonas: ({ account, state }) => ({
      personas: personasOf(account, state).map(toPersona),
      defaultPersonaSlug: account.preferences.defaultPersonaSlug ?? DEFAULT_SLUG,
    }),

    createPersona({ account, body, state }) {
      const own = ownPersonas(state).get(account.id) ?? [];
      // `readTexts` throws on a bad name or description before the list is touched. `sortOrder` is
      // the number of existing ones, so a third persona gets 2.
      const created: StoredPersona = {
        ...readTexts(body),
        slug: `own-${randomUUID()}`,
        isPreset: false,
        enabled: true,
        sortOrder: own.length,
        corpus: null,
        retrievalCapabilities: derivePersonaRetrievalCapabilities({
          isPreset: false,
          ragMode: 'none',
          toolIds: ['context_fetch', 'web_search'],
        }),
        inputPlaceholders: {},
        systemPrompt: textOf(body.systemPrompt),
      };
      // Stores a new array, because the empty fallback above isn't in the map and a push to it
      // would be lost.
      ownPersonas(state).set(account.id, [...own, created]);
    },

    updatePersona({ account, body, param, state }) {
      // Searches only the account's own list, so a slug found nowhere but among the presets is not
      // found here.
      const persona = ownPersonas(state)
        .get(account.id)
        ?.find(({ slug }) => slug === param('slug'));
      if (!persona) throw notFound('persona');
      // An empty prompt keeps the stored one, whereas name and description must be sent each time.
      const systemPrompt = textOf(body.systemPrompt) || persona.systemPrompt;
      // `readTexts` runs before the assignment, so a refused edit leaves the persona unchanged.
      Object.assign(persona, readTexts(body), { systemPrompt });
    },

    distillPersonaDescription({ body }) {
      const instructions = textOf(body.instructions);
      if (!instructions) throw invalid({ instructions: 'is empty' });
      return { description: summarize(instructions) };
    },

    suggestPersonaCopy(request) {
      const { account, body, state } = request;
      const existing = personasOf(account, state).find(({ slug }) => slug === body.personaSlug);
      // What the user has typed in the draft goes before the stored persona. The description has
      // no such fallback, as it serves only for the comparison below.
      const {
        name = existing?.name ?? '',
        description = '',
        systemPrompt = existing?.systemPrompt,
      } = body.draft;
      // Counted before the text is made, so an attempt that fails in `summarize` uses up a
      // suggestion too.
      countSuggestion(request);
      const better = summarize(systemPrompt || name);
      const hints = HINTS.map(([locale, hint]) => [locale, hint(name || '它')] as const);
      // The description is null if nothing came out or it equals the draft's. Hints are checked
      // one by one, so a long name can remove some languages and keep others.
      return {
        suggestions: {
          description: better && better !== description ? better : null,
          inputPlaceholders: Object.fromEntries(
            hints.filter(([, hint]) => isPersonaInputPlaceholderValid(hint)),
          ),
        },
      };
    },
  },
});
