import { callServer } from '@/core/callServer';
import { isApiError } from '@/core/operations';
import { userQuery } from '@/core/serverQueries';
import { services } from '@/core/services';
import { fetchRecord, refetchUserRecords } from '@/core/userRecords';
import { NEW_PERSONA, type PersonaTexts, personaDrafts } from './personaDrafts';

interface PersonaToSave {
  /** Missing for a new persona. */
  slug?: string;
  texts: PersonaTexts;
  key?: string;
}

const send = ({ slug, texts: { systemPrompt, ...others }, key }: PersonaToSave) =>
  slug === undefined
    ? callServer('createPersona', { body: { ...others, systemPrompt, delegationSafe: false }, key })
    : // Without a new prompt, the server keeps the saved one.
      callServer('updatePersona', {
        params: { slug },
        body: systemPrompt ? { ...others, systemPrompt } : others,
        key,
      });

/**
 * After a lost response, the refetched list decides whether the persona was saved. Rejects if it does not show that.
 */
export async function savePersona(userId: string, persona: PersonaToSave): Promise<void> {
  const { queryClient } = services();
  const { slug, texts } = persona;
  const before = queryClient.getQueryData(userQuery(userId, 'listPersonas').queryKey)?.personas;

  async function wasSaved() {
    // The server never returns a prompt, so its change cannot be checked.
    if (!before || (slug && texts.systemPrompt)) return false;
    const now = await fetchRecord(userId, 'listPersonas');
    return now?.personas.some(
      (each) =>
        each.name === texts.name &&
        each.description === texts.description &&
        (slug ? each.slug === slug : !before.some((known) => known.slug === each.slug)),
    );
  }

  try {
    await send(persona);
  } catch (error) {
    if (isApiError(error) || !(await wasSaved())) throw error;
  } finally {
    // Cached conversations contain the persona's name, which may have changed.
    const records = ['listPersonas', 'listConversations', 'getConversation', 'getPageChatOptions'] as const;
    refetchUserRecords(userId, ...records);
  }
}

/** Text that was typed while a new persona was being saved belongs to that persona, and not to the next new one. */
export async function moveNewPersonaDraft(
  userId: string,
  { name, description }: PersonaTexts,
): Promise<void> {
  if (!personaDrafts.get(NEW_PERSONA)) return;
  const list = await fetchRecord(userId, 'listPersonas');
  const made = list?.personas.find((each) => each.name === name && each.description === description);
  const draft = personaDrafts.get(NEW_PERSONA);
  if (!made || !draft) return;
  personaDrafts.write(made.slug, { ...draft, savedName: name, savedDescription: description });
  personaDrafts.write(NEW_PERSONA, null);
}
