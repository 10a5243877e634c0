export const PERSONA_DESCRIPTION_MAX_COMPACT_CHARS = 20;
export const PERSONA_DESCRIPTION_MAX_WORDS = 12;
const DESCRIPTION_MAX_LENGTH = 160;
export const PERSONA_INPUT_PLACEHOLDER_MAX_CODE_POINTS = 80;

/** Tools that search the product's own texts, and tools that search elsewhere. */
export const PERSONA_KNOWLEDGE_TOOL_IDS = ['context_fetch', 'llmwiki'] as const;
export const PERSONA_EXTERNAL_TOOL_IDS = ['web_search'] as const;

export const PERSONA_COPY_SUGGESTION_POLICY = {
  userPerMinute: 3,
  userPerRollingDay: 10,
  ipPerMinute: 30,
  ipPerRollingDay: 100,
  userCreditsCharged: 0,
} as const;

/** In these scripts, the length of a description is limited in characters, and otherwise in words. */
const COMPACT_SCRIPT =
  /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Hangul}\p{Script=Thai}\p{Script=Lao}\p{Script=Khmer}\p{Script=Myanmar}]/u;

const withoutSpace = (text: string) => [...text.replace(/\s+/g, '')];
const words = (text: string) => text.split(/\s+/).filter(Boolean);

export interface PersonaDescriptionMeasure {
  mode: 'characters' | 'words';
  count: number;
  limit: number;
}

export const personaDescriptionMeasure = (description: string): PersonaDescriptionMeasure =>
  COMPACT_SCRIPT.test(description)
    ? {
        mode: 'characters',
        count: withoutSpace(description).length,
        limit: PERSONA_DESCRIPTION_MAX_COMPACT_CHARS,
      }
    : { mode: 'words', count: words(description).length, limit: PERSONA_DESCRIPTION_MAX_WORDS };

export function isPersonaDescriptionValid(description: string): boolean {
  const text = description.trim();
  if (text === '' || text.length > DESCRIPTION_MAX_LENGTH || /[\r\n]/.test(text)) return false;
  const { count, limit } = personaDescriptionMeasure(text);
  return count <= limit;
}

export function truncatePersonaDescription(description: string): string {
  const text = description.replace(/\s+/g, ' ').trim();
  if (isPersonaDescriptionValid(text)) return text;
  const { mode, limit } = personaDescriptionMeasure(text);
  const [pieces, separator] = mode === 'words' ? [words(text), ' '] : [withoutSpace(text), ''];
  return pieces.length <= limit ? pieces.join(separator) : `${pieces.slice(0, limit - 1).join(separator)}…`;
}

/** The placeholder has to be one line of plain text: no control characters, code fences, URLs or markup. */
export const isPersonaInputPlaceholderValid = (placeholder: string): boolean =>
  placeholder !== '' &&
  placeholder === placeholder.trim() &&
  [...placeholder].length <= PERSONA_INPUT_PLACEHOLDER_MAX_CODE_POINTS &&
  !/\p{Cc}|```|https?:\/\/|www\.|<[^>]+>/iu.test(placeholder);

export interface PersonaRetrievalCapabilities {
  depth: string;
  externalTools: string[];
}

export function derivePersonaRetrievalCapabilities(persona: {
  isPreset: boolean;
  ragMode: string;
  toolIds: readonly string[];
}): PersonaRetrievalCapabilities {
  const used = (ids: readonly string[]) => ids.filter((id) => persona.toolIds.includes(id));
  const readsItsCorpus = persona.isPreset && persona.ragMode !== 'none';
  const knowledgeTools = readsItsCorpus ? 0 : used(PERSONA_KNOWLEDGE_TOOL_IDS).length;
  const depth = [persona.ragMode, 'light', 'full'][knowledgeTools] ?? persona.ragMode;
  return { depth, externalTools: used(PERSONA_EXTERNAL_TOOL_IDS) };
}
